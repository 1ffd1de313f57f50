/** Ids are texts here, as keys and attributes are; the service may write them as numbers. */
export const parse = (reply: string): unknown => JSON.parse(reply.replace(/(["_]id":\s*)(\d+)/g, '$1"$2"'))

/** What came back. Status 0: nothing did. */
export interface Answer {
  status: number
  /** As it came, where it may be long. */
  body?: Blob
  /** What it says; nothing where it can't be read. */
  content?: unknown
}

/** Sends a form, and reads what comes back. It never rejects. */
export async function exchange(
  address: string,
  form: URLSearchParams,
  read: (text: string, json?: Uint8Array<ArrayBuffer>) => unknown,
  signal?: AbortSignal,
  isShort = false,
): Promise<Answer> {
  let status = 0
  try {
    const answer = await fetch(address, { method: 'POST', body: form, signal })
    // A long text is there in half the time as a blob, a short one without.
    const body = isShort ? undefined : await answer.blob()
    const json = body && new Uint8Array(await body.arrayBuffer())
    const text = json ? new TextDecoder().decode(json) : await answer.text()
    // One that breaks off is none. What came whole has come, even if nobody can make sense of it.
    status = answer.status
    return { status, body, content: answer.ok ? read(text, json) : undefined }
  } catch {
    return { status }
  }
}

/** The same beside the page, which a long answer would hold up. */
export function exchangeAside(
  begin: () => Worker,
  address: string,
  form: URLSearchParams,
  signal: AbortSignal,
): Promise<Answer> {
  const aside = new Promise<Answer>((done, fail) => {
    const worker = begin()
    const end = (answer: Answer) => {
      worker.terminate()
      done(answer)
    }
    worker.onmessage = ({ data }) => end(data)
    worker.onerror = fail
    signal.onabort = () => end({ status: 0 })
    worker.postMessage([new URL(address, document.baseURI).href, String(form)])
  })
  // Where no worker may run, the page does it.
  return aside.catch(() => exchange(address, form, parse, signal))
}
