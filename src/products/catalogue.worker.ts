import { exchange, parse } from '../lib/service/exchange.ts'
import { type Arranged, arrange, type Catalogue } from './catalogue.ts'

self.onmessage = async ({ data: [address, form] }: MessageEvent<[string, string]>) => {
  const answer = await exchange(address, new URLSearchParams(form), (text, json) => {
    const reply = parse(text) as Partial<Catalogue>
    return reply?.total_vela_product === undefined ? reply : arrange(reply, json)
  })
  const { main } = (answer.content ?? {}) as Partial<Arranged>
  // Transferred, because a copy would take time.
  self.postMessage(answer, { transfer: main ? [main.json.buffer] : [] })
}
