/*
 * Tests how a member joins and leaves a sale, and what happens to discounts, coupons, lines paid
 * with points and prompts on the way. Each test works on a small page built anew, with the real
 * member, coupon and discount code, while `service.post` gives prepared answers and many `pos`
 * functions are silent. Several tests start a lookup without waiting for it, change the sale, and
 * only then await it, to play a late answer.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { ipadcleanmsg } from '../display/member-prompt.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { get_coupon_list } from '../promotions/coupon-list.ts'
import { get_coupon } from '../promotions/coupons.ts'
import { show_discount_html } from '../promotions/discounts.ts'
import { end_sale, reset_sale } from '../sale/reset.ts'
import { changeSale, sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import { couponSlots, discountSlots, saleTypes } from '../sale/slots.ts'
import type { Cart } from '../sale/types.ts'
import * as members from './member.ts'
import { show_buyer } from './member-panel.ts'
import { pt_auto_save_add } from './points-plan.ts'
import * as verification from './verification.ts'

/**
 * A member whose level gives 5% on each of the four sale types.
 */
const gold = {
  status: 300,
  user_id: 128,
  info_name: '陳大文',
  lv_name: 'Gold',
  lv_off0: 5,
  lv_off1: 5,
  lv_off2: 5,
  lv_off3: 5,
  now_pt: 0,
  total_sum: '0',
}
/**
 * The reset also drops the calls counted so far, so a later count starts at the latest `answer`.
 */
const answer = (reply: object) =>
  vi
    .spyOn(service, 'post')
    .mockReset()
    .mockResolvedValue(reply as never)
const rates = () => saleTypes.map((type) => discountSlots.read(type)['discount-percent'])

beforeEach(() => {
  put(
    document.body,
    html`${['mem_id', 'mememail', 'now_pt', 'searchmeminfo', 'inputmyid'].map((id) => html`<input id="${id}">`)}
      ${['mem_name', 'lv_off', 'nowpt', 'voucher_total_sum', 'vip_discount_html', 'coupon_discount_html'].map((id) => html`<p id="${id}"></p>`)}
      <button id="lv_name" data-walk_in="1"></button><button id="cus_memberbtn" data-chk_open="1"></button><dialog id="couponModal"></dialog>`,
  )
  // Needs the elements put on the page just before. The discount texts that tests read, such as
  // `discount_text_0`, come from here.
  show_discount_html()
  const named = [
    'update_cart',
    'updateAmount',
    'publish_to_display',
    'mirror_cart',
    'star_display',
    'reset_payment',
    'forget_change',
    'change_clang_active',
    'set_scan_target',
    'remove_discount_product',
    'show_discount_product_html',
    'show_open_charges',
  ]
  // The real functions are joined to `pos` as well, since the code under test calls them through
  // it.
  Object.assign(pos, members, { show_buyer, ipadcleanmsg, end_sale }, silent(...named))
})

it("gives a member's sale the level's discounts where staff have set none, and prices it anew", async () => {
  // The typed 10% must stay, while the typed 0 for type 2 counts as none and gives way to the
  // level's 5%.
  discountSlots.write('1', { discount_type: 0, 'discount-percent': 10 })
  discountSlots.write('2', { discount_type: 0, 'discount-percent': 0 })
  answer(gold)
  await members.addmyidfn('66000128')
  expect(rates()).toEqual(['5', '10', '5', '5'])
  expect(el('discount_text_0').textContent).toBe('GOLD級別')
  expect(el('mem_id').value).toBe('128')
  expect(el('voucher_total_sum').textContent).toContain('0.00')
  expect(pos.update_cart).toHaveBeenCalled()
})

// The card has the number 2024-0001, and another member has the phone 20240001.
it.each([
  ['2024-0001', '305'],
  ['２０２４－０００１ ', '305'],
  ['20240001', '204'],
  ['(853) 6600-0128', '128'],
  ['李太（黑沙環）', '12'],
])('finds by “%s” the member %s', async (text, id) => {
  // The order of the attempts matters. The wide "２０２４－０００１" is unknown as it stands, then becomes
  // "2024-0001" and finds 305. Had the hyphen been dropped first, 20240001 would have found 204.
  const known: Record<string, string> = { '2024-0001': '305', 20240001: '204', 66000128: '128', '李太（黑沙環）': '12' }
  vi.spyOn(service, 'post').mockImplementation(async (_, { search } = {}) => {
    const user_id = known[String(search)]
    return (user_id ? { ...gold, user_id } : { status: 900, refused: true }) as never
  })
  await members.addmyidfn(text)
  expect(el('mem_id').value).toBe(id)
})

it('calls a member “Member” whose name the service doesn’t know', async () => {
  answer({ ...gold, info_name: null })
  await members.addmyidfn('128')
  expect(el('mem_name').textContent).toBe('會員')
})

it('keeps the sale as it is when the answer holds no member', async () => {
  answer(gold)
  await members.addmyidfn('128')
  // Only status 900 means that there is no such member. With another refusal, staff are told the
  // service's reason.
  answer({ status: 500, refused: true, reason: 'Not now' })
  await members.addmyidfn('129')
  expect(el('mem_id').value).toBe('128')
  expect(document.querySelector('.toast.error')?.textContent).toContain('Not now')
})

it('forgets a member whose answer comes after the sale was cleared', async () => {
  answer(gold)
  const lookup = members.addmyidfn('128')
  // Clearing makes this lookup outdated, so its answer is dropped when it arrives.
  members.clean_meminfo()
  await lookup
  expect(el('mem_id').value).toBe('')
})

it.each([
  ['erased', 'nobody', ''],
  ['typed over', 'nobody', '6600'],
  ['left there', 'its member', '66000128'],
])('a number whose answer is lost or late, and that was %s meanwhile, brings %s into the sale', async (_, who, now) => {
  const typed = el('inputmyid')
  const joined = who === 'nobody' ? '' : '128'
  // The first round loses the answer, so the lookup is repeated later. In the second, the answer
  // comes after the field may have changed.
  for (const first of [{ lost: true }, gold]) {
    members.clean_meminfo()
    typed.value = '66000128'
    answer(first)
    const lookup = members.addmyidfn('66000128')
    if (first === gold) typed.value = now
    await lookup
    typed.value = now
    answer(gold)
    // Runs the lookups that were put off. Each first checks whether the number is still in the
    // field.
    await saleWork.done()
    expect(el('mem_id').value).toBe(joined)
    // The member joins late, so a message tells staff.
    if (joined && first !== gold)
      await vi.waitFor(() => expect(document.querySelector('.toast.info')?.textContent).toContain('陳大文'))
  }
})

it('changes nothing when an answer comes after the member has left, or after the sale', async () => {
  answer(gold)
  await members.addmyidfn('128')
  // This answer would do for a coupon, so only the cleared sale can keep it out.
  const post = answer({ ok: true, status: 300, coupon_detail: { order_type: '0' } })
  const late = [get_coupon('{"code":"TEA10"}'), get_coupon_list('128'), pt_auto_save_add('128')]
  reset_sale()
  members.clean_meminfo()
  await Promise.all(late)
  expect(couponSlots.read('0').coupon_code).toBe('')
  expect(el<HTMLDialogElement>('couponModal').open).toBe(false)
  // Shows that all three requests were really sent before the sale was cleared.
  expect(post).toHaveBeenCalledTimes(3)
})

// Either field alone marks a line as paid with points.
it.each([{ item_ptu: 5 }, { item_ptu: 0, pt_use_val: 1 }])(
  "removes a member's own coupon, and lines that only members get, as another one joins: %o",
  async (line) => {
    answer(gold)
    await members.addmyidfn('128')
    // The coupon of member 128 must go as 204 joins, while user 0 stands for no owner, so that
    // coupon stays.
    couponSlots.write('0', { coupon_code: 'MINE', user_id: 128 })
    couponSlots.write('1', { coupon_code: 'PUBLIC', user_id: 0 })
    store.set('show_cart_data', { 'pt-1': line } as unknown as Cart)
    answer({ ...gold, user_id: 204, lv_off0: 0 })
    await members.addmyidfn('204')
    expect(pos.remove_discount_product).toHaveBeenCalledWith(1)
    expect([couponSlots.read('0').coupon_code, couponSlots.read('1').coupon_code]).toEqual(['', 'PUBLIC'])
    // The discounts of the earlier level are replaced even where the new level gives 0.
    expect(rates()).toEqual(['0', '5', '5', '5'])
  },
)

it('removes a coupon with its owner, though an older service names nobody', async () => {
  const found = { ok: true, status: 300, coupon_detail: { coupon_id: 806, order_type: '0' } }
  // The first request gets the coupon, and those after it get the member.
  answer(gold).mockResolvedValueOnce(found)
  await get_coupon('{"code":"GOLD50","token":"ctoken128"}')
  await saleWork.done()
  // The coupon stays when its owner is looked up again.
  await members.addmyidfn('128')
  // The coupon is only kept if the token has been exchanged for the member's id. Otherwise this
  // second lookup, made with 128, would take it for somebody else's.
  expect([el('mem_id').value, couponSlots.read('0').coupon_code]).toEqual(['128', 'GOLD50'])
  members.clean_meminfo()
  expect(couponSlots.read('0').coupon_code).toBe('')
})

it('ends a sale without goods as its member leaves, but shows the change that somebody still waits for', async () => {
  answer(gold)
  await members.addmyidfn('128')
  discountSlots.write('0', { 'discount-percent': 20, discount_type: 0 })
  changeSale({ pickupPhone: '66000128' })
  // `on_lv_name_click` reads the change before it ends the sale and shows it again afterwards.
  store.set('change_due', { received: 100, change: 32 })
  // On older sales screens, typed discounts stay when the member leaves. But without goods, the sale ends, and they go.
  pos.clean_meminfo = (type) => members.clean_meminfo(type, () => {})
  members.on_lv_name_click()
  expect([rates()[0], sale.pickupPhone, store.get('change_due').change]).toEqual(['0', '', 32])
})

it('changes between walk-in and take-away, and first detaches a member', async () => {
  const names: (string | null)[] = []
  const tap = () => {
    members.on_lv_name_click()
    names.push(el('mem_name').textContent)
  }
  tap()
  answer(gold)
  await members.addmyidfn('128')
  // The first of the three taps only removes the member and returns to walk-in. The other two
  // change to take-away and back.
  for (const _ of 'xxx') tap()
  expect(names).toEqual(['外賣', '到店', '外賣', '到店'])
})

it('changes nothing else for a customer who takes the goods away, nor what the display asks', () => {
  discountSlots.write('0', { 'discount-percent': 10, discount_type: 0, discount_status: 1 })
  members.on_lv_name_click()
  expect(rates()[0]).toBe('10')
  // Take-away only redraws the buyer and mirrors the cart. A new price or message would disturb a
  // prompt on the display.
  for (const change of [pos.remove_discount_product, pos.update_cart, pos.publish_to_display])
    expect(change).not.toHaveBeenCalled()
})

it('has a code checked for the member to whom it was mailed, and asks no next customer for a phone', async () => {
  const post = answer(gold)
  await members.addmyidfn('128')
  // Status 200 answers the request for a code, and 300 below accepts the code.
  answer({ ok: true, status: 200 })
  await verification.conn_tel()
  expect(document.querySelector('.toast')?.textContent).toContain('on a customer display')
  answer({ ok: true, status: 300 })
  await verification.chkuserfn('0128')
  expect(pos.publish_to_display).toHaveBeenLastCalledWith({ type: 'gotel' })
  const late = verification.chkuserfn('0128')
  // The member leaves while the code is being checked. The request still names 128, but its answer
  // mustn't bring up the prompt for a phone.
  members.clean_meminfo()
  await late
  expect(post).toHaveBeenLastCalledWith('chkuserfn', { mem_id: '128', randcode: '0128' })
  // The last message must be the one about clearing, not another `gotel`.
  const [told, published] = vi.mocked(pos.publish_to_display).mock.lastCall!
  expect(told).toEqual({ type: 'success_msg', msgtext: '清空成功！' })
  // The success message replaced the prompt on the display, so the button for members opens a new prompt.
  published!()
  expect(el('cus_memberbtn').dataset.chk_open).toBe('0')
})
