/** Milliseconds in which nobody has seen yet that something has changed. */
export const unseen = 350

/** When something last moved by itself, by its selector. */
const moved = new Map<string, number>()

export const justMoved = (selector: string): unknown => moved.set(selector, performance.now())

/** Whether a tap on an element may be meant for what lay there before. */
export const hasJustMoved = (element: Element, at: number): boolean =>
  [...moved].some(([selector, when]) => at - when < unseen && element.closest(selector))
