/** Of each lane that is in use, the work that will end last. */
const lanes = new Map<string, Promise<void>>()

/**
 * The lane of work for which staff have to wait, since it covers the page. Work in the background names a lane of its own:
 * in this one, a tap to pay by card meanwhile would do nothing.
 */
const covered = 'covered'

/**
 * For work that has to be done: it begins once its lane is free. Work that calls this for the lane that it runs in
 * waits for itself, and never ends.
 */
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

/** For work that staff start with a tap: while its lane is in use, the tap does nothing. So a double tap pays once. */
export const alone = async <Result>(work: () => Promise<Result>, lane = covered): Promise<Result | undefined> =>
  lanes.has(lane) ? undefined : inTurn(work, lane)

/** Waits until a lane is free, or all are if none is named. Before a page ends, wait for all: work that is cut off is lost. */
export async function atRest(lane?: string): Promise<void> {
  const next = () => (lane ? lanes.get(lane) : lanes.values().next().value)
  for (let work = next(); work; work = next()) await work
}
