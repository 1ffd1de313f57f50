/** Why the realtime service refused something. 408: nothing came from it in time. */
export class RealtimeError extends Error {
  readonly code: number
  readonly content: string
  constructor(code: number, content: string) {
    super(content)
    this.code = code
    this.content = content
  }
}

export interface Link {
  /** The service's address; one without a host lies beside the pages. */
  host: string
  key: string
  /** A new one-time password, which each connection needs; the older key has an empty one. Nothing: this store has no link. */
  password(): Promise<string | undefined>
  onConnecting(): void
  onConnected(): void
  onFailed(error: Refusal): void
}

/** Why the service refused something, as its client tells it. */
export interface Refusal {
  code: number | string
  content?: string
}

/** What speaks to the realtime service: messages are texts, and go to everybody who listens on a channel. */
export interface RealtimeClient {
  /** Keeps a connection up for as long as the page lives. Nothing else is asked before this is done: it has begun to connect. */
  connect(link: Link): unknown
  /** May come before the connection is there, and holds for those after it too. */
  subscribe(channel: string, onMessage: (content: string) => void): unknown
  /** Done once the service has the message. Fails with a `Refusal`, and sends nothing again. */
  publish(channel: string, content: string): Promise<unknown>
}
