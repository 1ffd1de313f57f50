/** Ids are texts here, as keys and attributes are; the service may write them as numbers. */
export const parse = (reply: string): unknown => JSON.parse(reply.replace(/(["_]id":\s*)(\d+)/g, '$1"$2"'))

export interface Answer {
  /** 0: no answer came, or only a part of one. */
  status: number
  /** Where the answer may be long: its bytes, as they came. */
  body?: Blob
  /** Missing where the answer can't be read. */
  content?: unknown
}

async function whole(
  answer: ReadableStreamDefaultReader<Uint8Array<ArrayBuffer>>,
  arriving: () => void,
): Promise<Blob> {
  const pieces: BlobPart[] = []
  for (let next = await answer.read(); !next.done; next = await answer.read()) {
    pieces.push(next.value)
    arriving()
  }
  return new Blob(pieces)
}

/** Sends a form, and reads what comes back. It never rejects. `arriving` hears of its beginning, and of each piece of a long one. */
export async function exchange(
  address: string,
  form: URLSearchParams,
  read: (text: string, json?: Uint8Array<ArrayBuffer>) => unknown,
  arriving: () => void,
  signal?: AbortSignal,
  isShort = false,
): Promise<Answer> {
  let status = 0
  try {
    const answer = await fetch(address, { method: 'POST', body: form, signal })
    arriving()
    // A long answer is read in half the time as a blob. A short one is read faster without.
    const body = isShort || !answer.body ? undefined : await whole(answer.body.getReader(), arriving)
    const json = body && new Uint8Array(await body.arrayBuffer())
    const text = json ? new TextDecoder().decode(json) : await answer.text()
    // Set only now: an answer that broke off on its way has status 0. One that came whole has come, even if `read` fails.
    status = answer.status
    return { status, body, content: answer.ok ? read(text, json) : undefined }
  } catch {
    return { status }
  }
}

/** The same in a worker: while the page itself reads a long answer, it reacts to no tap. */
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
