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
  /** The service's address, which may be relative to the page. */
  host: string
  key: string
  /** A new one-time password for each connection. Empty: the key needs none. Undefined: the service has no link to displays. */
  password(): Promise<string | undefined>
  onConnecting(): void
  onConnected(): void
  onFailed(error: Refusal): void
}

/** Why the realtime service refused something, as its library passes it on. */
export interface Refusal {
  code: number | string
  content?: string
}

/** What speaks to the realtime service: messages are texts, and go to everybody who listens on a channel. */
export interface RealtimeClient {
  /** Keeps the page connected until it closes. Resolves once connecting has begun: only then is `subscribe` called. */
  connect(link: Link): unknown
  /** May be called before the connection is up. The page stays subscribed when it connects again. */
  subscribe(channel: string, onMessage: (content: string) => void): unknown
  /** Done once the service has the message. Fails with a `Refusal`, and sends nothing again. */
  publish(channel: string, content: string): Promise<unknown>
}
