/** Milliseconds that people need to notice that something on the screen has changed. */
export const timeToNotice = 350

/** When elements last moved without a tap, by their selector. */
const moves = new Map<string, number>()

/** Call this when elements have moved by themselves: a tap just after that may be meant for what lay there before. */
export const noteMove = (selector: string): unknown => moves.set(selector, performance.now())

export const hasJustMoved = (element: Element, at: number): boolean =>
  [...moves].some(([selector, when]) => at - when < timeToNotice && element.closest(selector))
