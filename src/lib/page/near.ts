const waiting = new WeakMap<Element, () => void>()
const observers = new WeakMap<Element, IntersectionObserver>()

/** One observer serves the whole list: thousands of observers would hold up each scroll. */
function observerOf(scroller: Element): IntersectionObserver {
  const known = observers.get(scroller)
  if (known) return known
  const observer = new IntersectionObserver(
    (changes) => {
      for (const { target, isIntersecting } of changes) {
        if (!isIntersecting) continue
        observer.unobserve(target)
        const draw = waiting.get(target)
        waiting.delete(target)
        draw?.()
      }
    },
    { root: scroller, rootMargin: '1200px' },
  )
  observers.set(scroller, observer)
  return observer
}

/**
 * Calls `draw` once, when staff have scrolled near an element of a long list. Call this again if there is more to draw
 * later. A second call for the same element replaces the first.
 */
export function whenNear(element: Element, scroller: Element, draw: () => void): void {
  waiting.set(element, draw)
  const observer = observerOf(scroller)
  // If the element is in sight already, the browser reports it only when it is added anew.
  observer.unobserve(element)
  observer.observe(element)
}
