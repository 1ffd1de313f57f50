/** The last work in each queue. */
const queues = new Map<string, Promise<void>>()

/**
 * The queue for work that covers the page, so that staff have to wait. Work in the background needs a queue of its own:
 * in this one, it would make a tap to pay do nothing.
 */
const covered = 'covered'

/**
 * Does the work once all earlier work in its queue has ended. Don't call this from work in the same queue: it would wait
 * for itself forever.
 */
export async function inTurn<Result>(work: () => Promise<Result>, queue = covered): Promise<Result> {
  const before = queues.get(queue)
  let end = () => {}
  const mine = new Promise<void>((done) => {
    end = done
  })
  queues.set(queue, mine)
  try {
    if (before) await before
    return await work()
  } finally {
    if (queues.get(queue) === mine) queues.delete(queue)
    end()
  }
}

/** Does the work only if its queue is empty, and drops it otherwise: so a double tap pays once. */
export const alone = async <Result>(work: () => Promise<Result>, queue = covered): Promise<Result | undefined> =>
  queues.has(queue) ? undefined : inTurn(work, queue)

/** Waits until one queue, or every queue, is empty. Call this before the page ends, since that cuts off all work. */
export async function atRest(queue?: string): Promise<void> {
  const next = () => (queue ? queues.get(queue) : queues.values().next().value)
  for (let work = next(); work; work = next()) await work
}
