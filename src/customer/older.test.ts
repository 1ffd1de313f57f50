/*
 * Checks that `speakOlder` swaps the picture in the join popup. `steps.join` looks up
 * `joinPicture` when it runs, so the replaced step takes effect.
 */
import { expect, it, vi } from 'vitest'
import { settings } from '../installation.ts'
import { append, html } from '../lib/page/html.ts'
import { store } from '../lib/store/store.ts'
import { silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { steps } from './member-steps.ts'
import { speakOlder } from './older.ts'

it("asks customers to join with the picture at the merchant's own address on the main site", () => {
  append(document.body, html`<dialog id="popup"></dialog>`)
  Object.assign(pos, silent('close_keypad'))
  for (const [key, value] of [
    ['store_id', '1536'],
    ['store_name', 'tea'],
  ] as const)
    store.set(key, value)
  // A main domain that isn't empty selects the merchant's own address, with `store_name` in front:
  // `tea.main.test`.
  vi.spyOn(settings, 'mainDomain', 'get').mockReturnValue('main.test')
  speakOlder()
  steps.join()
  expect(document.querySelector('img')!.src).toBe('https://tea.main.test/images/logo_l.png')
})
