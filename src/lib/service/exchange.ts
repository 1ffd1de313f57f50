/** Ids are texts here, as keys and attributes are; the service may write them as numbers. */
export const parse = (reply: string): unknown => JSON.parse(reply.replace(/(["_]id":\s*)(\d+)/g, '$1"$2"'))

export interface Answer {
  /** 0: no answer came, or only a part of one. */
  status: number
  /** The whole answer, as it came. */
  bytes?: Uint8Array<ArrayBuffer>
  /** Missing where the answer can't be read. */
  content?: unknown
}

async function bytesOf({ body }: Response, arriving: () => void): Promise<Uint8Array<ArrayBuffer>> {
  const pieces: Uint8Array[] = []
  let size = 0
  const write = (piece: Uint8Array) => {
    arriving()
    pieces.push(piece)
    size += piece.length
  }
  await body?.pipeTo(new WritableStream({ write }))
  // A `Blob` would join them too, but the browser needs a third more time to write it and read it back.
  const bytes = new Uint8Array(size)
  let at = 0
  for (const piece of pieces) {
    bytes.set(piece, at)
    at += piece.length
  }
  return bytes
}

/** Sends a form, and reads what comes back. It never rejects. `arriving` hears of each piece of the answer. */
export async function exchange(
  address: string,
  form: URLSearchParams,
  read: (text: string, bytes: Uint8Array<ArrayBuffer>) => unknown,
  arriving: () => void,
  signal?: AbortSignal,
): Promise<Answer> {
  let status = 0
  try {
    const answer = await fetch(address, { method: 'POST', body: form, signal })
    const bytes = await bytesOf(answer, arriving)
    // Set only now: an answer that broke off on its way has status 0. One that came whole has come, even if `read` fails.
    status = answer.status
    return { status, bytes, content: answer.ok ? read(new TextDecoder().decode(bytes), bytes) : undefined }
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
