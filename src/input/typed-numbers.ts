import { plainCode } from '../lib/plain-code.ts'
import type { Row } from '../pos.ts'

const grouped = /^\d{1,3}(,\d{3})+(\.\d*)?$/

/** The field whose point was typed as a comma. If three digits follow, it stood between thousands. */
let withComma: HTMLInputElement | undefined

/** Writes a number as all rules read it while it is typed: 12,5 becomes 12.5, and 1,000 becomes 1000. */
function on_number_input(field: HTMLInputElement, event: Event): void {
  // A changed text would break off what the input method is still composing.
  if ((event as InputEvent).isComposing) return
  const text = plainCode(field.value)
  if (text.includes(',')) withComma = field
  else if (!text.includes('.')) withComma = undefined
  const number = grouped.test(text) ? text.replaceAll(',', '') : text.replace(/[,。]/g, '.')
  const whole = withComma === field ? number.replace(/^([1-9]\d*)\.(\d{3})$/, '$1$2') : number
  if (whole !== field.value) field.value = whole
}

const fields = ['none', 'numeric', 'decimal', 'tel'].map((mode) => `input[inputmode=${mode}]`).join(', ')

export const typedNumbersRows: Row[] = [
  ['input', fields, on_number_input],
  ['compositionend', fields, (field) => field.dispatchEvent(new Event('input', { bubbles: true }))],
]
