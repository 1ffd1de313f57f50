import { makeid } from '../../src/lib/makeid.ts'
import { type Answer, type Call, type Commands, refusal, refuse, text } from '../command.ts'
import type { Fields } from '../form.ts'
import { memberOfId } from '../members/members.ts'
import { linesOf, record } from '../orders/orders.ts'
import { productOf, takeOrder } from './earliest-orders.ts'
import { exactly } from './older.ts'
import { priceOf, stockOfCode, styledOf } from './styles.ts'

/** One of the orders that a cart becomes: each consignor's goods have their own. */
interface Part {
  type: string
  itemcode: string
  setpayment: string
  payarray: Record<string, string>
  payarray2: string
  codes: string[]
  total: number
  discount: number
}

/** A staff member's cart, which the service keeps for the first generation of sales screens. */
export interface KeptCart {
  /** Item code to its pieces, and the price that staff have typed. */
  lines: Record<string, { item_qty: number; typed?: number }>
  parts: Part[]
  setshop: string
}

const cartOf = ({ shop, by }: Call): KeptCart => {
  if (!shop.carts.has(by.email)) shop.carts.set(by.email, { lines: {}, parts: [], setshop: '' })
  return shop.carts.get(by.email)!
}

const round = (amount: number) => Math.round(amount * 100) / 100

/** The lines with what they cost: quantity prices go by the pieces of a product, whatever their styles. */
function priced({ shop }: Call, { lines, setshop }: KeptCart) {
  const known = Object.entries(lines).map(([code, line]) => ({ code, ...line, stock: stockOfCode(shop, code)! }))
  return known.map((line) => {
    const { item_id } = line.stock
    const pieces = known.filter(({ stock }) => stock.item_id === item_id).reduce((sum, one) => sum + one.item_qty, 0)
    const product = styledOf(shop, item_id) as Record<string, unknown>
    const listed = Number(product[`shop_price${setshop}`]) || Number(product.nowprice)
    const price = line.typed ?? (priceOf(shop, item_id, pieces) || listed)
    return { ...line, price, regular: Number(product.item_o_price), special: product.super_price === '1' }
  })
}

const safe = (value: unknown) => String(value).replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** The whole cart, as data and as markup. */
function cartAnswer(call: Call, cart: KeptCart): Answer {
  const lines = priced(call, cart)
  const sum = (some: typeof lines) => round(some.reduce((all, { price, item_qty }) => all + price * item_qty, 0))
  const rows = lines.map(
    ({ code, stock, price, item_qty }) =>
      `<li class="cartitem" id="cartitem${safe(code)}"><img src="${stock.main_photo}"><h6>${safe(stock.item_name)}</h6><span class="discounted-price">$${price}</span> (<b class="agpt">${Math.trunc((price * item_qty) / 10)}</b>pt)<span class="pqcartitem" dataid="${safe(code)}"><input class="inputqty" id="qty_${safe(code)}" value="${item_qty}"></span></li>`,
  )
  return {
    status: 300,
    // Services write an empty record as null.
    my_cart: lines.length ? Object.fromEntries(lines.map(({ code, item_qty }) => [code, { item_qty }])) : null,
    qtytotal: lines.reduce((all, { item_qty }) => all + item_qty, 0),
    get_cart_html: rows.join(''),
    subtotal: sum(lines),
    subnsptotal: sum(lines.filter(({ special }) => !special)),
    odiscount: round(lines.reduce((all, one) => all + (one.regular - one.price) * one.item_qty, 0)),
  }
}

/** Changes the kept cart, and answers with it. */
const changing = (takes: string, change: (cart: KeptCart, call: Call) => unknown) =>
  exactly(`txtToken ${takes}`.trim(), (call) => {
    const cart = cartOf(call)
    if ('setshop' in call.fields) cart.setshop = text(call.fields.setshop)
    return (change(cart, call) as Answer) ?? cartAnswer(call, cart)
  })

function add({ lines }: KeptCart, { fields, shop }: Call): Answer | undefined {
  const [code, item_qty] = [text(fields.item_code), Number(fields.qty)]
  const stock = stockOfCode(shop, code)
  if (!stock || !(item_qty > 0)) return refusal(`No cart can hold ${fields.qty} of "${code}".`)
  if (stock.item_type === '100' && !fields.memid) return { status: 900 }
  const { item_id, item_name, sub_name } = stock
  if (Number(stock.item_qty) < item_qty) return { status: 600, item_id, item_name, style_name: sub_name }
  lines[code] = { ...lines[code], item_qty }
  return undefined
}

/** A payment for the whole cart. `left` isn't assigned to an order yet. */
interface Paid {
  way: string
  left: number
}

/** Takes the payments of an order from those of the whole cart, the first ones first. */
function takePayments(paid: Paid[], total: number): Record<string, string> {
  const taken: Record<string, string> = {}
  let due = total
  for (const one of paid) {
    const part = Math.min(one.left, due)
    if (part <= 0) continue
    taken[one.way] = String(round(part))
    one.left -= part
    due = round(due - part)
  }
  // An order that costs nothing still has a payment, of 0.
  return total || !paid[0] ? taken : { [paid[0].way]: '0' }
}

/** The orders that the cart becomes, with their shares of the payments and the discount. */
function parts(call: Call, cart: KeptCart): Part[] {
  const lines = priced(call, cart)
  const paid = Object.entries(record(call.fields.pay_array)).map(([way, amount]) => ({ way, left: Number(amount) }))
  let rest = Number(call.fields.discount) || 0
  let worthSoFar = 0
  let due = 0
  return [...new Set(lines.map(({ stock }) => String(stock.cs_id)))].sort().map((itemcode) => {
    const own = lines.filter(({ stock }) => stock.cs_id === itemcode)
    const worth = own.reduce((all, { price, item_qty }) => all + price * item_qty, 0)
    const discount = Math.min(rest, worth)
    rest -= discount
    // The cart's total is rounded to ten cents, and its orders must add up to it.
    worthSoFar = round(worthSoFar + worth - discount)
    const total = round(Math.round(worthSoFar * 10) / 10 - due)
    due += total
    const payarray = takePayments(paid, total)
    const setpayment = Object.entries(payarray).map(([way, amount]) => `${way}[$${amount}]`)
    const type = itemcode === '0' ? 'shop' : 'consignor'
    const codes = own.map(({ code }) => code)
    return { type, itemcode, setpayment: setpayment.join('+'), payarray, payarray2: '', codes, total, discount }
  })
}

function order(call: Call): Answer {
  const { fields, shop } = call
  const cart = cartOf(call)
  const part = cart.parts.find(({ itemcode }) => itemcode === fields.checkoutcode)
  if (!part || part.codes.some((code) => !(code in cart.lines)))
    return refuse('購物車內沒有此商品', 'The cart has no such goods')
  const isPaid = linesOf(fields.pay_array).length === Object.keys(part.payarray).length
  if (!isPaid || fields.setpayment !== part.setpayment) return refusal('The part is not paid as it was split.')
  const lines = priced(call, cart).filter(({ code }) => part.codes.includes(code))
  const sold = lines.map(({ stock, price, item_qty, regular }): [string, object] => {
    const amounts = { item_price: price, item_qty, item_subtotal: round(price * item_qty), item_o_price: regular }
    const all = { ...productOf(stock), ...amounts, itemtype: 0, cs_id: part.itemcode }
    return [`A-${stock.id}`, Object.fromEntries(Object.entries(all).map(([name, value]) => [name, String(value)]))]
  })
  const own: Fields = {
    ...fields,
    setrand: makeid(6),
    checkoutprice: part.total.toFixed(1),
    pay_array: part.payarray,
    voucher_array: '',
    cs_id: part.itemcode,
    order_pt_get: String(memberOfId(shop, fields.mem_id) ? Math.trunc(part.total / 10) : 0),
    order_pt_use: '0',
  }
  const discount = { discount_amount: String(part.discount), discount_type: '3', disval: '' }
  const { status, ...told } = takeOrder({ ...call, fields: own }, sold, discount)
  if (status !== 300) return { status, ...told }
  return {
    status,
    ...Object.fromEntries(Object.entries(told).map(([name, all]) => [name, Object.values(all!).join('')])),
  }
}

/** The first generation keeps its cart on the service. Even a paid cart stays there until the sales screen empties it. */
export const keptCart: Commands = {
  add_to_cartpos: changing('item_code qty setshop memid', add),
  remove_to_cartpos: changing('item_code', ({ lines }, { fields }) => {
    const code = text(fields.item_code)
    if (!(code in lines)) return { status: 900 }
    delete lines[code]
  }),
  update_cartpos: changing('setshop', () => {}),
  chgcartitemprice: changing('item_code newprice setshop', ({ lines }, { fields }) => {
    const line = lines[text(fields.item_code)]
    if (!line) return refusal('The cart has no such line.')
    line.typed = Number(fields.newprice)
  }),
  cleancart_pos: changing('', (cart) => {
    cart.lines = {}
    return { status: 300, my_cart: null }
  }),
  chknowcart: changing('', (cart, call) => ({
    status: 300,
    my_cart: Object.keys(cart.lines).length ? cartAnswer(call, cart).my_cart : '0',
  })),
  savecart_pos: changing('', ({ lines }) => ({
    status: 300,
    my_cart: { total: Object.keys(lines).length, time: new Date().toLocaleString('sv'), lines: JSON.stringify(lines) },
  })),
  loadcart_pos: changing('cartdetail', (cart, { fields }) => {
    cart.lines = JSON.parse(text(record(fields.cartdetail).lines))
  }),
  check_cart: exactly('txtToken pay_array discount', (call) => {
    const cart = cartOf(call)
    cart.parts = parts(call, cart)
    // This answer has no status.
    return { session_cart: cart.parts.map(({ codes, total, discount, ...part }) => part) } as never
  }),
  checkout_progress_pos: exactly(
    'txtToken setrand setshopname shop_id pay_array pay_array2 selectcheckout checkoutcode testmod setshop totaltype discount setpayment subdomain staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel',
    order,
  ),
}
