/**
 * The element with this id. A page may leave a feature's markup out: what it lacks reads as empty,
 * and what is written to it goes nowhere.
 */
export const el = <E extends HTMLElement = HTMLInputElement>(id: string): E =>
  (document.getElementById(id) ?? document.createElement('input')) as HTMLElement as E

export const all = <E extends HTMLElement = HTMLElement>(selector: string, within: ParentNode = document): E[] => [
  ...within.querySelectorAll<E>(selector),
]

export const reveal = (element: Element | null, visible: boolean): unknown =>
  element?.toggleAttribute('hidden', !visible)

export function show(selector: string, visible = true): void {
  for (const element of all(selector)) reveal(element, visible)
}

export const hide = (selector: string): void => show(selector, false)

/** Takes controls away, fields with their captions. Those that are drawn later stay out of sight. */
export function leaveOut(selector: string): void {
  for (const control of all(selector)) {
    const caption = control.matches('input, select, textarea') && control.closest('.field, label')
    ;(caption || control).remove()
  }
  document.styleSheets[0]?.insertRule(`:is(${selector}) { display: none !important }`)
}

/** Where a text stands for good. To look for a class takes its time on a page of this size. */
const places = new Map<string, HTMLElement[]>()

export function placesOf(selector: string): HTMLElement[] {
  const known = places.get(selector)
  if (known?.length && known.every((place) => place.isConnected)) return known
  const found = all(selector)
  places.set(selector, found)
  return found
}

/**
 * Writes a text wherever the page has a place for it; the places stay the same. The service says null of what it
 * doesn't know: nothing is shown then.
 */
export function setText(selector: string, text: string | number | null | undefined): void {
  const shown = String(text ?? '')
  for (const element of placesOf(selector)) if (element.textContent !== shown) element.textContent = shown
}

/** Writes hidden fields: they tell others about the sale, and are read nowhere. */
export function tellFields(values: Record<string, unknown>): void {
  for (const [id, value] of Object.entries(values)) {
    const text = String(value ?? '')
    if (el(id).value !== text) el(id).value = text
  }
}

/** Sets a field and tells its handlers, as if a person had changed it. */
export function enter(id: string, value: string): void {
  const field = el(id)
  field.value = value
  field.dispatchEvent(new Event('change', { bubbles: true }))
}

/** Once what has changed is to be seen. A page in the background draws no frame, and is not waited for. */
export const afterFrame = (): Promise<void> =>
  new Promise((done) => {
    setTimeout(done, 200)
    requestAnimationFrame(() => setTimeout(done))
  })
