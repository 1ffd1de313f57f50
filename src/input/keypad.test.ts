/*
 * Types on the drawn keypad through the real event rows and checks the field's text and the
 * `change` events it reports. The rows are registered once for the file, while each test gets new
 * fields.
 */
import { beforeEach, expect, it } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { all, el } from '../lib/page/page.ts'
import { listen, pos } from '../pos.ts'
import * as keypad from './keypad.ts'

/**
 * Looks the button up anew for each key, because a key may draw another layout. A key that the
 * current layout lacks makes the test fail.
 */
const press = (...keys: string[]) => {
  for (const key of keys)
    all('#keypad button')
      .find(({ dataset }) => dataset.key === key)!
      .click()
}

let changes: string[]
Object.assign(pos, keypad)
listen(keypad.keypadRows)
document.addEventListener('change', ({ target }) => changes.push((target as HTMLInputElement).value))

beforeEach(() => {
  changes = []
  put(
    document.body,
    html`<input id="newqty" value="12"><input id="newsku"><button data-close></button><div id="keypad" hidden></div>`,
  )
})

it('types over the old text or what is selected, then at the end, and reports one change when it is accepted', () => {
  el('newqty').focus()
  // On iPads, the system sets the cursor after a tap.
  el('newqty').setSelectionRange(2, 2)
  // The 7 replaces the old 12 although the cursor stands at its end, and the 6 follows: 76.
  press('7', '6')
  el('newqty').setSelectionRange(0, 1)
  // The 1 replaces the selected 7 and gives 16, `back` leaves 1, then 5 and the point make 15.
  // with the point at the end.
  press('1', 'back', '5', '.')
  // A keyboard on the desk may have sent a key before the field had the focus.
  for (const target of [el('newqty'), document.body])
    for (const key of ['5', 'x']) target.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  expect(changes).toEqual([])
  press('accept')
  expect(changes).toEqual(['15.55'])
  expect(el('keypad').hidden).toBe(true)

  el('newqty').focus()
  press('3', 'accept')
  expect(changes).toEqual(['15.55', '3'])
})

it('has capitals for one letter, and all signs', () => {
  el('newsku').focus()
  // A capital brings the small letters back by itself, so `w` needs no second `shift`. The signs
  // stay until another layout is chosen.
  press('shift', 'Q', 'w', 'symbols', '{', 'more', '€', 'letters', 'space', 'a')
  expect(el('newsku').value).toBe('Qw{€ a')
})

it('takes back what was typed when the dialog is closed instead', () => {
  el('newqty').focus()
  press('9')
  // The text is put back at `pointerdown`, before the tap can move the focus and so have the 9
  // reported as a change.
  document.querySelector('[data-close]')!.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  expect(el('newqty').value).toBe('12')
  expect(changes).toEqual([])
})
