import { type Answer, exchange, parse } from '../lib/service/exchange.ts'
import type { arrange, Catalogue } from './catalogue.ts'

type Question = [address: string, form: string]

/** Has this worker fetch the catalogue that the page asks for. `prepare` makes of the answer what the page reads. */
export function serveCatalogue(prepare: typeof arrange): void {
  const ask = (...[address, form]: Question): Promise<Answer> =>
    exchange(
      address,
      new URLSearchParams(form),
      (text, bytes) => {
        const reply = parse(text) as Partial<Catalogue>
        return reply?.total_vela_product === undefined ? reply : prepare(reply, bytes)
      },
      // An empty message tells the page that the answer is still arriving.
      () => self.postMessage(undefined),
    )
  // The worker's name can hold the request that the page is going to make. So the answer comes while the page is still loading.
  const expected = self.name
  const early = expected && ask(...(JSON.parse(expected) as Question))

  self.onmessage = async ({ data }: MessageEvent<Question>) => {
    const answer = early && JSON.stringify(data) === expected ? await early : await ask(...data)
    // Transferred, because a copy would take time. The products are read from the same bytes.
    self.postMessage(answer, { transfer: answer.bytes ? [answer.bytes.buffer] : [] })
  }
}
