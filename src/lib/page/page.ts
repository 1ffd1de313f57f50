/**
 * The element with this id. A page may leave a feature's markup out: what it lacks reads as empty,
 * and what is written to it goes nowhere.
 */
export const el = <E extends HTMLElement = HTMLInputElement>(id: string): E =>
  (document.getElementById(id) ?? document.createElement('input')) as HTMLElement as E

export const all = <E extends HTMLElement = HTMLElement>(selector: string, within: ParentNode = document): E[] => [
  ...within.querySelectorAll<E>(selector),
]

/** Gives a dialog or a panel its heading as its name, for screen readers. */
export function nameByHeading(room: Element): void {
  const heading = room.querySelector('h1, h2')
  if (!heading) return
  heading.id ||= `${room.id}_name`
  room.setAttribute('aria-labelledby', heading.id)
}

/** Draws a part of the page anew, and gives the focus back to what had it there. */
export function keepFocus(draw: () => void): void {
  const id = document.activeElement?.id
  draw()
  if (id && document.activeElement?.id !== id) document.getElementById(id)?.focus({ preventScroll: true })
}

/** Shows whether a button is the chosen one of several, to screen readers as well. */
export function markChosen(button: Element, chosen: boolean): void {
  if (button.classList.contains('selected') === chosen && button.getAttribute('aria-pressed') === String(chosen)) return
  button.classList.toggle('selected', chosen)
  button.setAttribute('aria-pressed', String(chosen))
}

export const reveal = (element: Element | null, visible: boolean): unknown =>
  element?.toggleAttribute('hidden', !visible)

export function show(selector: string, visible = true): void {
  for (const element of all(selector)) reveal(element, visible)
}

export const hide = (selector: string): void => show(selector, false)

/** Removes controls from the page, and fields with their captions. Controls that are drawn later are hidden. */
export function removeControls(selector: string): void {
  for (const control of all(selector)) {
    const caption = control.matches('input, select, textarea') && control.closest('.field, label')
    const row = control.closest('.row')
    ;(caption || control).remove()
    // An empty row would leave a gap.
    if (!row?.childElementCount) row?.remove()
  }
  document.styleSheets[0]?.insertRule(`${selector} { display: none !important }`)
}

const places = new Map<string, HTMLElement[]>()

/**
 * The elements with this selector, if they stay on the page for good. They are looked up once, since a search takes long
 * on a page of this size. An element that is added beside them later is not found.
 */
export function placesOf(selector: string): HTMLElement[] {
  const known = places.get(selector)
  if (known?.length && known.every((place) => place.isConnected)) return known
  const found = all(selector)
  places.set(selector, found)
  return found
}

/** Writes a text into all of `placesOf`. The service sends null for what it doesn't know: then nothing is shown. */
export function setText(selector: string, text: string | number | null | undefined): void {
  const shown = String(text ?? '')
  for (const element of placesOf(selector)) if (element.textContent !== shown) element.textContent = shown
}

/** Writes hidden fields, from which scripts outside this system read the sale. Our own code never reads them. */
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

/** Waits until the last changes are on the screen. A page in the background draws nothing, so the wait has a limit. */
export const afterFrame = (): Promise<void> =>
  new Promise((done) => {
    setTimeout(done, 200)
    requestAnimationFrame(() => setTimeout(done))
  })
