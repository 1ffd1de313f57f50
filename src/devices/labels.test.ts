/*
 * Follows a label from the icon's data through the dialog to the request and the print. Before
 * each test the icon has been clicked, so the dialog is open and its buttons carry the icon's
 * data. The service is spied on and `jspm_print` is mocked.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { Html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { on_print_label_click, print_label, printChosenLabel } from './labels.ts'

const icon = `data-print_type="5" data-super_price0="shop" data-super_price1="export" data-super_price2="special" data-stock_id="11011"`
const post = () => vi.spyOn(service, 'post')

beforeEach(() => {
  put(
    document.body,
    new Html(`<input id="setshop"><a id="icon" ${icon}></a>
      <dialog id="print_label-modal"><input id="print_label_qty" value="3">
        <button class="print_label_btn" id="print"></button><button class="print_label_btn" id="discount"></button></dialog>`),
  )
  Object.assign(pos, { print_label, jspm_print: vi.fn(async () => null) })
  on_print_label_click(el('icon'))
})

it.each([
  ['', undefined, 'shop', '5'],
  ['0', '7', 'shop', '7'],
  ['1', undefined, 'export', '5'],
  ['2', '7', 'special', '7'],
])('on price list "%s" it asks for the label of that list', (list, type, super_price, print_type) => {
  const sent = post().mockResolvedValue({ status: 400 })
  store.set('setshop', list)
  printChosenLabel(el('print'), type)
  // Nothing is awaited before this check, so the request has to leave in the same turn as the
  // press.
  expect(sent.mock.lastCall?.[1]).toMatchObject({ super_price, print_type, stock_id: '11011', label_qty: '3' })
})

it('prints once however often it is pressed, and stays open until the labels are out', async () => {
  const sent = post().mockResolvedValue({ ok: true, status: 300, text: 'label' } as Reply)
  // Only the first print fails; later ones get null again, which means printed.
  vi.mocked(pos.jspm_print).mockResolvedValueOnce('Out of paper')
  // Both calls start in the same turn, so the second meets the first still under way and sends
  // nothing.
  await Promise.all([print_label('1', '0', '5'), print_label('1', '0', '5')])
  expect(sent).toHaveBeenCalledTimes(1)
  expect(document.querySelector('.toast.error')?.textContent).toBe('Out of paper')
  expect(document.querySelector('.indicator-lite')).toBeNull()
  expect(modal.isOpen('print_label-modal')).toBe(true)

  // A refused reply never reaches the printer: its reason is shown instead.
  sent.mockResolvedValueOnce({ refused: true, status: 400, reason: 'Not sold any more' })
  await print_label('1', '0', '5')
  expect(document.querySelector('.toasts')?.textContent).toContain('Not sold any more')

  // The third run gets the standing reply and a printer that works, the one combination that
  // closes the dialog.
  await print_label('1', '0', '5')
  expect(pos.jspm_print).toHaveBeenLastCalledWith('label', 1)
  expect(modal.isOpen('print_label-modal')).toBe(false)
})
