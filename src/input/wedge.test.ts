/*
 * Imitates a reader that types a code with Enter, then a person who presses Enter, and checks that
 * the code is handed over and the person's key release still reaches the page.
 */
import { expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { pos } from '../pos.ts'
import { take_typed_code, watch_wedge_reader } from './wedge.ts'

it('leaves staff their own Enter, also after a box has opened under the one of a reader', () => {
  Object.assign(pos, { getplatform: () => 'browser', handlePosBarcode: vi.fn(), take_typed_code })
  put(document.body, html`<input id="amount">`)
  watch_wedge_reader()
  const released = vi.fn()
  document.addEventListener('keyup', released)
  const press = (type: string, key: string) =>
    document.body.dispatchEvent(new KeyboardEvent(type, { key, bubbles: true, cancelable: true }))
  // The box gets the end of that Enter, and the page never hears of it.
  for (const key of [...'48910', 'Enter']) press('keydown', key)
  expect(pos.handlePosBarcode).toHaveBeenCalledWith('48910')
  // The reader's Enter never got its `keyup`, so this press must count as a new one, or its
  // release would be withheld too.
  press('keydown', 'Enter')
  press('keyup', 'Enter')
  expect(released).toHaveBeenCalledOnce()
})
