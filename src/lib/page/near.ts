const waiting = new WeakMap<Element, () => void>()
const observers = new WeakMap<Element, IntersectionObserver>()

/** All places in a list share one observer: thousands of them would hold up each scroll. */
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
 * Calls `draw` once, when staff have scrolled near a place in a long list. If the list goes on after that, call this
 * again. A second call for the same place replaces the first.
 */
export function whenNear(place: Element, scroller: Element, draw: () => void): void {
  waiting.set(place, draw)
  const observer = observerOf(scroller)
  // If the place is in sight already, the browser reports it only when it is added anew.
  observer.unobserve(place)
  observer.observe(place)
}
