import { plainCode, readPhone } from '../lib/plain-code.ts'
import type { Row } from '../pos.ts'

const grouped = /^\d{1,3}(,\d{3})+(\.\d*)?$/

/**
 * The field in which a typed comma became a decimal point. Three digits after that point show that the comma separated
 * thousands.
 */
let withComma: HTMLInputElement | undefined

/** Rewrites a number while it is typed, as the till can read it: 12,5 becomes 12.5, and 1,000 becomes 1000. */
function on_number_input(field: HTMLInputElement, event: Event): void {
  // A changed text would break off what the input method is still composing.
  if ((event as InputEvent).isComposing) return
  const text = plainCode(field.value)
  if (text.includes(',')) withComma = field
  else if (!text.includes('.')) withComma = undefined
  const number = grouped.test(text) ? text.replace(/,/g, '') : text.replace(/[,。]/g, '.')
  const whole = withComma === field ? number.replace(/^([1-9]\d*)\.(\d{3})$/, '$1$2') : number
  if (whole !== field.value) field.value = whole
}

/** Phones that staff or couriers will call. Without its area code, a number from elsewhere would reach another person. */
const called = '#shiptelval, #shiptelvals, #kavo_receiver_mobile'

/** Writes a phone as the service knows it: without area code, unless it will be called. Some fields have a list for the code. */
function on_phone_input(field: HTMLInputElement, event: Event): void {
  if ((event as InputEvent).isComposing) return
  const { phone, area } = readPhone(field.value)
  const text = area && area !== '853' && field.matches(called) ? `+${area}${phone}` : phone
  if (text !== field.value) field.value = text
  const choice = field.parentElement!.querySelector('select')
  if (area && choice) choice.value = area
}

const numbers = ['none', 'numeric', 'decimal'].map((mode) => `input[inputmode=${mode}]`).join(', ')
const phones = 'input[inputmode=tel]'

export const typedNumbersRows: Row[] = [
  ['input', numbers, on_number_input],
  ['input', phones, on_phone_input],
  ['compositionend', `${numbers}, ${phones}`, (field) => field.dispatchEvent(new Event('input', { bubbles: true }))],
]
