import { exchange, parse } from '../lib/service/exchange.ts'
import type { Arranged, arrange, Catalogue } from './catalogue.ts'

/** Has this worker fetch the catalogue that the page asks for. `prepare` makes of the answer what the page reads. */
export function serveCatalogue(prepare: typeof arrange): void {
  self.onmessage = async ({ data: [address, form] }: MessageEvent<[string, string]>) => {
    const answer = await exchange(address, new URLSearchParams(form), (text, json) => {
      const reply = parse(text) as Partial<Catalogue>
      return reply?.total_vela_product === undefined ? reply : prepare(reply, json)
    })
    const { main } = (answer.content ?? {}) as Partial<Arranged>
    // Transferred, because a copy would take time.
    self.postMessage(answer, { transfer: main ? [main.json.buffer] : [] })
  }
}
