const awaited = new WeakMap<Element, IntersectionObserver>()

/**
 * Calls `draw` once, when staff have scrolled near a place in a long list. If the list goes on after that, call this
 * again. A second call for the same place replaces the first.
 */
export function whenNear(place: Element, scroller: Element, draw: () => void): void {
  awaited.get(place)?.disconnect()
  const observer = new IntersectionObserver(
    (changes) => {
      if (!changes.at(-1)!.isIntersecting) return
      observer.disconnect()
      draw()
    },
    { root: scroller, rootMargin: '1200px' },
  )
  observer.observe(place)
  awaited.set(place, observer)
}
