import type { Fields } from './form.ts'
import type { Shop } from './shop.ts'
import type { StaffMember } from './staff/staff.ts'

export interface Answer {
  status: number
  [field: string]: unknown
}

export interface Call {
  fields: Fields
  shop: Shop
  /** Who is signed in with the token that was sent: nobody where the command needs none. */
  by: StaffMember
}

export interface Command {
  /** The names of the fields that a request must have, though they may be empty. Any tokens among them must be valid. */
  needs: string
  run(call: Call): Answer
}

export type Commands = Record<string, Command>

export const command = (needs: string, run: Command['run']): Command => ({ needs, run })

/** The answer to a request that no correct page sends. */
export const refusal = (message: string): Answer => ({ status: 999, message, msg: message })

/** Why something can't be done, as staff read it. */
export const refuse = (zh: string, en: string): Answer => ({ ...refusal(`${zh}\n${en}`), status: 400 })

export const text = (value: unknown): string => (typeof value === 'string' ? value : '')
