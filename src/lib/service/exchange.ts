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

/**
 * Sends a form, and reads what comes back. It never rejects. It gives up if nothing comes for `patience` milliseconds: a long
 * answer may take much longer on a slow line.
 */
export async function exchange(
  address: string,
  form: URLSearchParams,
  read: (text: string, json?: Uint8Array<ArrayBuffer>) => unknown,
  patience = 60_000,
  isShort = false,
): Promise<Answer> {
  const late = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const wait = () => {
    clearTimeout(timer)
    timer = setTimeout(() => late.abort(), patience)
  }
  const transform = (piece: Uint8Array, rest: TransformStreamDefaultController) => {
    wait()
    rest.enqueue(piece)
  }
  let status = 0
  wait()
  try {
    const answer = await fetch(address, { method: 'POST', body: form, signal: late.signal })
    // A long answer is read in half the time as a blob. A short one is read faster without.
    const arriving = isShort ? undefined : answer.body?.pipeThrough(new TransformStream({ transform }))
    const body = arriving && (await new Response(arriving).blob())
    const json = body && new Uint8Array(await body.arrayBuffer())
    const text = json ? new TextDecoder().decode(json) : await answer.text()
    // Set only now: an answer that broke off on its way has status 0. One that came whole has come, even if `read` fails.
    status = answer.status
    return { status, body, content: answer.ok ? read(text, json) : undefined }
  } catch {
    return { status }
  } finally {
    clearTimeout(timer)
  }
}

/** The same in a worker: while the page itself reads a long answer, it reacts to no tap. */
export function exchangeInWorker(begin: () => Worker, address: string, form: URLSearchParams): Promise<Answer> {
  const answer = new Promise<Answer>((done, fail) => {
    const worker = begin()
    const end = (answer: Answer) => {
      worker.terminate()
      done(answer)
    }
    worker.onmessage = ({ data }) => end(data)
    worker.onerror = fail
    worker.postMessage([new URL(address, document.baseURI).href, String(form)])
  })
  // Where no worker may run, the page does it.
  return answer.catch(() => exchange(address, form, parse))
}
