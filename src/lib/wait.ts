export const pause = (ms: number): Promise<void> => new Promise((done) => setTimeout(done, ms))

/** A device that said nothing in time. */
export class Silence extends Error {}

/** The answer of a device, or a failure once it has been silent for too long. The device isn't told. */
export function within<Answer>(ms: number, answer: Promise<Answer>, silence: string): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Silence(silence)), ms)
    answer.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}
