export const pause = (ms: number): Promise<void> => new Promise((done) => setTimeout(done, ms))

/** Waits until the browser has a network again, but no longer than `ms`: if it has one already, no event comes. */
export const untilOnline = (ms: number): Promise<void> =>
  new Promise((done) => {
    const end = () => {
      clearTimeout(timer)
      window.removeEventListener('online', end)
      done()
    }
    const timer = setTimeout(end, ms)
    window.addEventListener('online', end)
  })

/** A device didn't answer in time. */
export class Silence extends Error {}

/** Waits for a device's answer, but no longer than `ms`: then it fails with `Silence`. The device isn't stopped. */
export function within<Answer>(ms: number, answer: Promise<Answer>, silence: string): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Silence(silence)), ms)
    answer.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}
