import { pos } from '../pos.ts'

/**
 * What a reader types stays in the field that has the focus, as if staff had typed it. Without one it goes where all
 * scanned codes go: after an order, staff scan on without a tap.
 */
export function take_typed_code(code: string, field?: HTMLElement): void {
  if (!field) {
    pos.handlePosBarcode(code)
    return
  }
  field.dispatchEvent(new Event('change', { bubbles: true }))
  field.dispatchEvent(new KeyboardEvent('keyup', { key: 'Enter', bubbles: true }))
}
