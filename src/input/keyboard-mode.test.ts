/*
 * Checks which keyboard mode a page starts in, and whether a tap outlasts the next start. The
 * stored value is the opposite of the field: a stored '1' starts in mode '0'. Without a stored
 * value, the platform decides.
 */
import { expect, it } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { pos } from '../pos.ts'
import { on_swkeyboard_click, restore_keyboard_mode } from './keyboard-mode.ts'

it.each([
  ['browser', null, '1'],
  ['iOS', null, '0'],
  ['browser', '1', '0'],
  ['iOS', '0', '1'],
  ['browser', 'null', '1'],
] as const)('%s with %s stored starts in mode %s, and a tap changes it for good', (platform, stored, mode) => {
  // The text 'null' counts as nothing stored, so the browser still starts in mode '1'.
  Object.assign(pos, { getplatform: () => platform })
  put(
    document.body,
    html`<input type="hidden" id="keyboardshowhide" value="0"><input id="filter" value="66"><input id="filters" class="hadkeyboard">
      <input id="copies" value="1"><input id="copie" class="hadkeyboard" value="1">`,
  )
  if (stored) localStorage.setItem('keyboardshowhide', stored)
  restore_keyboard_mode()
  expect(el('keyboardshowhide').value).toBe(mode)
  expect(document.body.classList.contains('device-keyboard')).toBe(mode === '1')

  on_swkeyboard_click()
  restore_keyboard_mode()
  expect(el('keyboardshowhide').value).not.toBe(mode)
  // What was typed in the other mode is still in force.
  expect([el('filters').value, el('copie').value]).toEqual(['66', '1'])
})

it('leaves the till its own mode on another page', () => {
  Object.assign(pos, { getplatform: () => 'browser' })
  put(document.body, html`<input type="hidden" id="keyboardshowhide" value="0">`)
  // The first round stores '0' for mode '1'. The tap in the second round changes only the field,
  // so the third still reads '0' and starts in mode '1'.
  for (const isTill of [true, false, true]) {
    restore_keyboard_mode(isTill)
    expect(el('keyboardshowhide').value).toBe('1')
    if (!isTill) on_swkeyboard_click()
  }
})
