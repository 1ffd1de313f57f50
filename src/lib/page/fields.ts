import { all, el, hide } from './page.ts'

/** Writes into a field for the on-screen keypads and into its twin for the device's keyboard: a `<pair>` of the markup. */
export function fillPair(id: string, text = ''): void {
  for (const field of [id, `${id}s`]) el(field).value = text
}

/** The other field of a `<pair>`. Either of the two may be the one for the device's keyboard. */
export const partnerOf = ({ id }: HTMLElement): HTMLInputElement => el(id.endsWith('s') ? id.slice(0, -1) : `${id}s`)

/**
 * What stands in a field until something is typed over it. The selection alone doesn't tell: on iPads, the system may put a cursor
 * into a selected text a moment after the tap.
 */
const old = new WeakMap<HTMLInputElement, string>()

/** Whether the next thing that is typed replaces the field's text. */
export const isTypedOver = (field: HTMLInputElement): boolean => !field.value || old.get(field) === field.value

/** Has the next thing that is typed replace the field's text, or add to it. */
export const typeOver = (field: HTMLInputElement, isOld = true): unknown =>
  isOld ? old.set(field, field.value) : old.delete(field)

/** Selects the text of the field in use. On iPads, `select()` may do nothing, but fields for e-mails know no other way. */
export function selectText(field: HTMLInputElement): void {
  typeOver(field)
  if (field.selectionStart === null) field.select()
  else field.setSelectionRange(0, field.value.length)
}

/** Selects an old text again if the system has put a cursor there. */
export function selectOld(field: HTMLInputElement): void {
  if (isTypedOver(field) && field.selectionStart === field.selectionEnd) selectText(field)
}

/** Writes into a field that staff may be in. If they haven't typed there yet, their next key still replaces the text. */
export function replaceText(field: HTMLInputElement, text: string): void {
  const isSelected = field === document.activeElement && isTypedOver(field)
  field.value = text
  if (isSelected) selectText(field)
}

export const valuesOf = <Id extends string>(ids: readonly Id[]) =>
  Object.fromEntries(ids.map((id) => [id, el(id).value])) as Record<Id, string>

/**
 * Puts a dialog back as it was before anybody used it, without the complaints about what they typed. Parts of it with
 * `data-stays` hold what staff have chosen for all customers.
 */
export function emptyFields(id: string): void {
  const dialog = el(id)
  for (const field of all<HTMLInputElement | HTMLSelectElement>(`#${id} input, #${id} select, #${id} textarea`)) {
    const staying = field.closest('[data-stays]')
    if (staying && staying !== dialog) continue
    field.classList.remove('shipping_area_red')
    if (field instanceof HTMLSelectElement) field.selectedIndex = 0
    else [field.value, field.checked] = [field.defaultValue, field.defaultChecked]
  }
  hide(`#${id} [role=alert]`)
}
