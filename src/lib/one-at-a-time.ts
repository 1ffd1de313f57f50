/** The last piece of work in each lane: what is under way, or what waits behind it. */
const lanes = new Map<string, Promise<void>>()

/**
 * Work that covers the page shares one lane. What leaves the page uncovered names a lane of its own: else a card payment
 * that staff tap meanwhile would be dropped.
 */
const covered = 'covered'

/** For what has to be done: it waits until its lane is free. Work must not wait for its own lane, or neither ever ends. */
export async function inTurn<Result>(work: () => Promise<Result>, lane = covered): Promise<Result> {
  const before = lanes.get(lane)
  let end = () => {}
  const mine = new Promise<void>((done) => {
    end = done
  })
  lanes.set(lane, mine)
  try {
    if (before) await before
    return await work()
  } finally {
    if (lanes.get(lane) === mine) lanes.delete(lane)
    end()
  }
}

/** For what staff tap: while its lane is taken nothing happens, and nothing comes back. So a double tap pays once. */
export const alone = async <Result>(work: () => Promise<Result>, lane = covered): Promise<Result | undefined> =>
  lanes.has(lane) ? undefined : inTurn(work, lane)

/** Waits until one lane is free, or all are. Whoever signs out or leaves the page does so first: nothing is lost then. */
export async function atRest(lane?: string): Promise<void> {
  const left = () => (lane ? lanes.get(lane) : lanes.values().next().value)
  for (let work = left(); work; work = left()) await work
}
