const awaited = new WeakMap<Element, IntersectionObserver>()

/**
 * Draws what belongs to a place of a long list, once staff scroll near it. A place is waited for once: at the end of a
 * list that still goes on, it is waited for again.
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
