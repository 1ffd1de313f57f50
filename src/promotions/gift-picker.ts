/*
 * Lets staff spread what the cart has earned over the gifts of one group of rules. A click on a
 * change button fetches the group's rules, draws a row with a number of sets for each, and
 * measures the cart once into the shared `progress`. Steps and typing then weigh the chosen sets
 * against that figure and show or hide the confirm button. Confirming stores the sets by rule id
 * and renews the gift lines, reading the numbers back from the fields on the page.
 */
import { isOn, lastOf, listed } from '../lib/lists.ts'
import { now_currency_price } from '../lib/money.ts'
import { type Html, html, icon, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el, setText, show } from '../lib/page/page.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { still } from '../lib/still.ts'
import { store } from '../lib/store/store.ts'
import type { Row } from '../pos.ts'
import { currentCart } from '../sale/cart.ts'
import { thisSale } from '../sale/reset.ts'
import type { GiftRule, Numeric } from '../sale/types.ts'
import { add_discount_product } from './gift-refresh.ts'
import { towardsRule } from './gift-rules.ts'
import { listedItems, pickerMet } from './gifts.ts'

const pieces = (count: Numeric): Html => html`${count} ${both('件', 'pcs')}`

/** The kinds of rules, by their `set_type`. */
const conditions: Words[] = [
  ['消費金額(指定商品)', 'Amount spent on selected products'],
  ['消費金額', 'Amount spent'],
  ['消費金額(非特定)', 'Amount spent at regular prices'],
  ['商品數量', 'Number of products'],
  ['商品數量 (指定商品)', 'Number of selected products'],
]

/** What a rule counts, in words: the first three kinds count money. */
const figure = ({ set_type }: GiftRule, value: Numeric): Html =>
  Number(set_type) < 3 ? now_currency_price(value) : pieces(value)

const channels: Record<string, Words> = {
  1: ['線上', 'Online'],
  2: ['線下', 'In the shop'],
}

function condition(rule: GiftRule): Html {
  const kind = Number(rule.set_type)
  const repeats = isOn(rule.eash_type) && both('(重複贈送)', '(repeatedly)')
  const channel = channels[String(rule.sale_type)]
  const buyer = Number(rule.obj_user) === 0 ? both('非會員', 'Non member') : both('會員', 'Member')
  // Kinds 0 and 4 count listed products, so they name them. The other kinds leave this false.
  const names = [0, 4].includes(kind) && listedItems(rule).map(({ item_name }) => html`${item_name}<br>`)
  return html`${both(...(conditions[kind] ?? ['', '']))} <span class="num">${figure(rule, rule.buyup)}</span>
    ${repeats}<br>${names}${channel && both(...channel)} <span class="label">${buyer}</span>`
}

function products({ get_products }: GiftRule): Html[] {
  return listed<{ name: string; qty: Numeric }>(get_products).map(
    ({ name, qty }) => html`<b>${name}</b> ${pieces(qty)}<br>`,
  )
}

/**
 * The field carries the rule's id and threshold as data attributes. The check and the confirmation
 * read them back from there, as no list of the rules is kept.
 */
const row = (rule: GiftRule, sets: Numeric): Html => html`<li>
  <div>${products(rule)}<span class="soft">${condition(rule)}</span></div>
  <div class="row">
    <button class="gift_step" data-step="-1" title="${t('減一', 'One less')}">${icon('minus')}</button>
    <input class="form-control discount_product_qty num" inputmode="numeric" data-id="${rule.id}" data-buyup="${rule.buyup}" value="${sets}"
      aria-label="${t('數量', 'Quantity')}: ${listed<{ name: string }>(rule.get_products)
        .map(({ name }) => name)
        .join(', ')}">
    <button class="gift_step" data-step="1" title="${t('加一', 'One more')}">${icon('plus')}</button>
  </div>
</li>`

/** How far the cart has come towards the rule of the open dialog. */
let progress = 0

/** Lets staff choose among the gifts of a group of rules. */
export async function get_discount_product(parents_id: string): Promise<void> {
  const isOpen = still(thisSale)
  const request = { now_domain: location.hostname, parents_id }
  const reply = await service.post<{ store_discount_product_list: GiftRule[] }>('get_discount_product', request, {
    latest: true,
  })
  // Comes before the check for failure, so that an error from a past sale isn't reported in the
  // next one.
  if (!isOpen()) return
  if (!reply.ok) return explain(reply)
  const rules = listed(reply.store_discount_product_list)
  const sets = store.get('discount_product_list')
  put(el('discount_product_list_html'), html`${rules.map((rule) => row(rule, sets[rule.id] || 0))}`)
  // All rules of a group measure the cart in the same way, so the last one will do.
  const last = lastOf(rules)
  // An empty group or an unknown kind of rule gives 0, which pays for no set of a rule with a
  // positive threshold.
  progress = (last && towardsRule(last, currentCart())) ?? 0
  setText('#discount_product_title', last?.title ?? '')
  put(el('discount_product_total'), html`${last && figure(last, progress)}`)
  el('discount_product_total_val').value = String(progress)
  // Reads the fields and `progress`, so both must be in place by now.
  check_discount_product()
  modal.open('discount_product_list')
}

const fields = () => all<HTMLInputElement>('.discount_product_qty')
/**
 * With 2 sets of 50 and 1 of 30, the cart needs 130. A progress of 120 isn't enough, and an empty
 * field fails too.
 */
const isMet = () =>
  pickerMet(
    fields().map(({ value, dataset }) => ({ sets: value, buyup: dataset.buyup! })),
    progress,
  )

/** Shows whether the cart has earned the gifts chosen so far. */
function check_discount_product(): void {
  const met = isMet()
  show('#change_discount_product', met)
  show('#bad_discount_product', !met)
}

function on_gift_step_click(button: HTMLElement): void {
  const field = button.parentElement!.querySelector('input')!
  // Empty text counts as 0 and the result stays at 0 or above: one more on an empty field gives 1,
  // one less on 0 gives 0.
  field.value = String(Math.max(0, (Number.parseInt(field.value, 10) || 0) + Number(button.dataset.step)))
  // Setting a value from code fires no input event, so the check has to be called here.
  check_discount_product()
}

/** Gives the chosen gifts. The next repricing replaces them. */
export function change_discount_product(): void {
  modal.close('discount_product_list')
  if (!isMet()) return
  // Zeros are kept on purpose: in the merge below they overwrite the sets that a rule had before.
  // Number is enough here, as isMet has let through digits alone.
  const chosen = Object.fromEntries(fields().map(({ value, dataset }) => [dataset.id!, Number(value)]))
  store.set('discount_product_list', { ...store.get('discount_product_list'), ...chosen })
  add_discount_product(true)
}

export const giftPickerRows: Row[] = [
  ['click', '.change_discount_product', ({ dataset }) => get_discount_product(dataset.parents_id!)],
  ['click', '.gift_step', on_gift_step_click],
  ['input', '.discount_product_qty', check_discount_product],
  ['click', '#change_discount_product', change_discount_product],
]
