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
  /** A new one-time password for each connection, empty with the older key. Undefined: the service offers no link to displays. */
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
  /** Keeps the page connected until it closes. This is done once connecting has begun; the other calls come only after that. */
  connect(link: Link): unknown
  /** May be called before the connection is up, and counts for all later connections. */
  subscribe(channel: string, onMessage: (content: string) => void): unknown
  /** Done once the service has the message. Fails with a `Refusal`, and sends nothing again. */
  publish(channel: string, content: string): Promise<unknown>
}
