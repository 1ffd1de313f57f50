/*
 * Feeds numbers and phones into fields and checks the text that the rewriting handlers leave
 * there. Handlers are registered once for the whole run, so each case only has to draw its own
 * fields and send events that bubble up to them.
 */
import { beforeEach, expect, it } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { listen, pos } from '../pos.ts'
import { inputHandlers } from './handlers.ts'
import * as input from './index.ts'

Object.assign(pos, input)
listen(inputHandlers)

const keyboard = (field: HTMLInputElement, key: string) => {
  field.value += key
  field.dispatchEvent(new InputEvent('input', { bubbles: true }))
}
const keypad = (field: HTMLInputElement, key: string) =>
  field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))

beforeEach(() => put(document.body, html`<input id="cnewprice" inputmode="decimal"><div id="keypad" hidden></div>`))

it.each([
  ['12,5', '12.5'],
  ['1,000', '1000'],
  ['1,234.50', '1234.50'],
  ['35.300', '35.300'],
])('reads %s as %s, whatever it is typed with', (typed, number) => {
  // Key by key, 1,000 first becomes "1." and then "1.000"; only the third digit after the point
  // shows that the comma separated thousands. 35.300 never had a comma, so its point stays.
  for (const key of typed) keyboard(el('cnewprice'), key)
  expect(el('cnewprice').value).toBe(number)
  el('cnewprice').value = ''
  // The list must hold just the finished number: one `change` on leaving, none for a half-typed
  // text.
  const reported: string[] = []
  el('cnewprice').addEventListener('change', () => reported.push(el('cnewprice').value))
  el('cnewprice').focus()
  el('cnewprice').click()
  for (const key of typed) keypad(el('cnewprice'), key)
  el('cnewprice').blur()
  expect(reported).toEqual([number])
  el('cnewprice').value = ''
  // Here the whole text comes in one event, as when pasted, so 1,000 is recognised by its
  // grouping.
  keyboard(el('cnewprice'), typed)
  expect(el('cnewprice').value).toBe(number)
})

it('reads the wide digits of an input method, once it has composed them', () => {
  const field = el('cnewprice')
  field.value = '１２。５'
  field.dispatchEvent(new InputEvent('input', { bubbles: true, isComposing: true }))
  expect(field.value).toBe('１２。５')
  // The handler skips events with `isComposing`, so the end of composing has to trigger another
  // `input`.
  field.dispatchEvent(new Event('compositionend', { bubbles: true }))
  expect(field.value).toBe('12.5')
})

// Only a field whose number will be called keeps a foreign area code; 853 is dropped even there.
it.each([
  ['shiptelval', '+852 6123 4567', '+85261234567'],
  ['shiptelval', '85366123456', '66123456'],
  ['order_member_input', '+852 6123 4567', '61234567'],
])('writes into %s the phone %s as %s', (id, typed, phone) => {
  put(document.body, html`<div><input id="${id}" inputmode="tel"></div>`)
  keyboard(el(id), typed)
  expect(el(id).value).toBe(phone)
})

it('chooses the area code that a phone was pasted with', () => {
  put(document.body, html`<div><select><option>853</option><option>852</option></select><input inputmode="tel"></div>`)
  keyboard(document.querySelector('input')!, '+852 6123 4567')
  expect([document.querySelector('select')!.value, document.querySelector('input')!.value]).toEqual(['852', '61234567'])
})
