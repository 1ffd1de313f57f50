/** What a reader types stays in the field that has the focus, as if staff had typed it. Elsewhere it does nothing. */
export function take_typed_code(_code: string, field?: HTMLElement): void {
  field?.dispatchEvent(new Event('change', { bubbles: true }))
  field?.dispatchEvent(new KeyboardEvent('keyup', { key: 'Enter', bubbles: true }))
}
