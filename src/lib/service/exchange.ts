/**
 * The fields that our code calculates with directly: `parse` takes the commas out of their numbers. Other amounts are shown as
 * they are, or read by `cents`, and a name or a code may only look like a number.
 */
const counted =
  /"(?:(?:\w*_)?ptu?(?:_\w+)?|\w*qty|item_o_price|option_price|getprice|voucher_(?:price|val)|total_(?:sum|vela_product)|credit)\\*":\s*\\*$/
/**
 * A number with commas, "1,234.50". These are rare: it is faster to find them first, and then see to which field each belongs.
 * Backslashes come from JSON within JSON.
 */
const separated = /"-?\d{1,3}(?:,\d{3})+(?:\.\d+)?(?=\\*")/g

/**
 * The service may write ids and what people have typed as numbers. Here they are texts, as keys and attributes are, but for those
 * within a JSON text.
 */
const texts = /((?:["_]id|"(?:comment|info_name|shipaddress|ship_type|super_option_text))":\s*)(-?\d[\d.eE+-]*)/g

export const parse = (reply: string): unknown =>
  reply &&
  JSON.parse(
    reply
      .replace(texts, '$1"$2"')
      .replace(separated, (number, at, text) =>
        counted.test(text.slice(Math.max(0, at - 60), at)) ? number.replace(/,/g, '') : number,
      ),
  )

export interface Answer {
  /** 0: no answer came, or only a part of one. */
  status: number
  /** The whole answer, as it came. */
  bytes?: Uint8Array<ArrayBuffer>
  /** Missing where the answer can't be read. */
  content?: unknown
}

/**
 * Sends a form, and calls `arriving` whenever more of the answer has come. With `fetch`, the page would have to put the answer
 * together itself, which takes longer.
 */
const send = (address: string, form: URLSearchParams, arriving: () => void, signal?: AbortSignal) =>
  new Promise<XMLHttpRequest>((done) => {
    const request = new XMLHttpRequest()
    request.open('POST', address)
    request.responseType = 'blob'
    request.onprogress = arriving
    request.onloadend = () => done(request)
    signal?.addEventListener('abort', () => request.abort())
    request.send(form)
  })

/** Sends a form, and reads what comes back. It never rejects. `arriving` hears of each part of the answer. */
export async function exchange(
  address: string,
  form: URLSearchParams,
  read: (text: string, bytes: Uint8Array<ArrayBuffer>) => unknown,
  arriving: () => void,
  signal?: AbortSignal,
): Promise<Answer> {
  const { status, response } = await send(address, form, arriving, signal)
  try {
    // Chromium 74 can read a blob only in a `Response`.
    const bytes = new Uint8Array(await (response.arrayBuffer ? response : new Response(response)).arrayBuffer())
    const isRead = status >= 200 && status < 300
    return { status, bytes, content: isRead ? read(new TextDecoder().decode(bytes), bytes) : undefined }
  } catch {
    // The answer can't be read. Only with HTTP status 0, none has come.
    return { status }
  }
}

/** Does the same as `exchange` in a worker: while the page itself reads a long answer, it reacts to no tap. */
export function exchangeInWorker(
  begin: () => Worker,
  address: string,
  form: URLSearchParams,
  arriving: () => void,
  signal: AbortSignal,
): Promise<Answer> {
  const answer = new Promise<Answer>((done, fail) => {
    const worker = begin()
    const end = (answer: Answer) => {
      worker.terminate()
      done(answer)
    }
    worker.onmessage = ({ data }) => (data ? end(data) : arriving())
    worker.onerror = fail
    signal.onabort = () => end({ status: 0 })
    worker.postMessage([new URL(address, document.baseURI).href, String(form)])
  })
  // Where no worker may run, the page does it.
  return answer.catch(() => exchange(address, form, parse, arriving, signal))
}
