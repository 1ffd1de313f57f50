/** By card, or by the payment code on the customer's phone. */
export type TerminalKind = 'macaupass' | 'simplepay'

export interface TerminalAnswer {
  approved: boolean
  /** All that the terminal said, for the service. */
  said: Record<string, string>
  /** Why it refused. */
  reason?: string
}

/** The payment terminal at the counter. */
export interface PaymentTerminal {
  /** Takes an amount. The answer comes when the terminal has one, which may be never. Fails if it can't be asked at all. */
  charge(amount: string, kind: TerminalKind): Promise<TerminalAnswer>
}
