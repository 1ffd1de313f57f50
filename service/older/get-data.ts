/*
 * Answers the commands of the earliest screens by turning them into current ones or by working on
 * the shop directly. `exactly` turns away requests with fields those screens never send; a handler
 * then adapts the fields, runs the current command and cuts the answer to what the screen reads. A
 * sale goes from `checkout` through `takeOrder` to the current checkout, once its lines are
 * matched to stock. Saving and loading held carts must use the same key of the shop's staff
 * states.
 */
import { type Answer, type Call, type Commands, refusal, refuse, text } from '../command.ts'
import { commands } from '../commands.ts'
import { display } from '../devices/display.ts'
import type { Fields, Value } from '../form.ts'
import { lockers } from '../lockers/commands.ts'
import { linesOf } from '../orders/orders.ts'
import { changeStock } from '../products/catalogue.ts'
import { shops } from '../store.ts'
import { keptCart } from './cart.ts'
import { productOf, takeOrder } from './earliest-orders.ts'
import { inMarkup } from './lines.ts'
import { exactly, ofSummary, olderCommands, only } from './older.ts'
import { report } from './report.ts'
import { priceOf, stockAt, stockOf, stockOfCode, styledProducts } from './styles.ts'

const runCurrent = (todo: string, call: Call, fields: Fields): Answer => commands[todo]!.run({ ...call, fields })

const ofTheStore =
  'role_id id email display_name getToken myToken my_email avatar my_id store_id store_name store_url newcategory vela_shop shop_id pos_banner_list setpt set_pt save_pt pt_type unit_price get_pt set_pt_pay unit_pt set_ecash pos_sync_stock set_buy_voucher total_mystaff mystaff_list'

/** The lists of a month, by the number that asks for them: all its orders, or those of one status. */
const monthly: Record<string, string> = { 2: '', 3: 'A', 4: 'B', 5: 'C', 6: 'D' }

/**
 * A `gettype` of 3 with month M asks for status A from M-01 to M-31, and goes on as `gettype` 200.
 * An unlisted `gettype` is passed on unchanged, with empty dates and status.
 */
function orderList(call: Call): Answer {
  const { gettype, setdate, ...asked } = call.fields
  const status = monthly[text(gettype)]
  // The test is for undefined, not for an empty text: 2 maps to an empty status, yet it still
  // needs the dates of its month.
  const dates =
    status === undefined ? { start_date: '', end_date: '' } : { start_date: `${setdate}-01`, end_date: `${setdate}-31` }
  // `ship_tel` and `qrcode` may be missing, so their defaults stand before `asked`, which
  // overrides them. The dates and status stand after it, so the derived values win.
  const query = { ship_tel: '', qrcode: '', store_id: '', ...asked, ...dates, order_status: status ?? '' }
  const answer = runCurrent('getshoporderlist', call, { ...query, gettype: status === undefined ? gettype! : '200' })
  const list = (answer.vela_order_list as object[] | null)?.map((order) => only(ofSummary, order as never))
  return { ...answer, vela_order_list: list ?? null }
}

const ofLine =
  'itemtype item_code item_no item_name item_o_price item_price item_ptu item_qty item_img item_inStock item_subtotal item_subototal super_price item_pt'

/** Whether a cart's lines are named as the earliest screens do, `i101s1`, and have no other fields than theirs. */
const isOfEarliest = (cart: Value | undefined): boolean =>
  linesOf(cart).every(([key, line]) => {
    const names = Object.keys(line).filter((name) => !name.endsWith('_nochg'))
    // `i101` and `i101s1` pass, `A-101` doesn't. The names are compared as one text, so a missing,
    // additional or reordered field fails too.
    return /^i\d+(s\d+)?$/.test(key) && names.join(' ') === ofLine
  })

function checkout(call: Call): Answer {
  // The cart and discount fields are kept out of `order`, because `takeOrder` copies all its
  // fields into the sale and gets these converted, as separate arguments.
  const { cart_list, discount, discount_type, disval, ...order } = call.fields
  if (!isOfEarliest(cart_list)) return refusal('No older screen sends such lines.')
  // `item_code` only has to be known to the shop; the stock itself is found by the line's key and
  // the selling shop. If either lookup fails, `stock` is falsy.
  const lines = linesOf(cart_list).map(([key, line]) => ({
    line,
    stock: stockOfCode(call.shop, line.item_code!) && stockAt(call.shop, order.shop_id, key),
  }))
  if (lines.some(({ stock }) => !stock))
    return refuse('訂單有未知商品', 'The order has goods that the shop does not know')
  // Product data overrides the line's own fields of the same name. The points sent are taken as
  // totals too: an `item_pt` of 6 also gives an `item_pt_total` of 6.
  const now = lines.map(({ line, stock }): [string, object] => [
    `A-${stock!.id}`,
    { ...line, ...productOf(stock!), item_pt_total: line.item_pt, item_ptu_total: line.item_ptu },
  ])
  // Type 2 becomes 3 here because `takeOrder` calls the current checkout directly, past the
  // conversion that does this for later generations.
  return takeOrder({ ...call, fields: order }, now, {
    discount_amount: discount,
    discount_type: discount_type === '2' ? '3' : discount_type,
    disval,
  } as Fields)
}

/** What the first two generations send, and read of the answers. Later ones still send some commands here. */
export const getData: Commands = {
  ...olderCommands(
    {
      payout_record: ['txtToken staff_mail shop_id payout_remark payout_way payout_amount'],
      reprint_receipt: ['txtToken order_id subdomain', 'print_mpos'],
      refundpayway: ['txtToken order_id updatepayway staff_email sale_shop'],
      chgpayway: ['txtToken order_id updatepayway staff_email sale_shop'],
      chgpayway2: ['txtToken order_id updatepayway staff_email sale_shop'],
      order_order_status_pos2: ['txtToken order_id value my_id staff_email sale_shop updatepayway'],
      search_qrcode_v2: ['txtToken qrcode amount my_id shop_id', 'order_no name credit print_mpos print_mpos2'],
    },
    'checktoken poslogout member_search conn_tel chkuserfn chgpayday update_sd_to_cus get_member_order_history print_kavo_label grenewsku',
  ),
  getshoporder: inMarkup(olderCommands({}, 'getshoporder').getshoporder!, 'shiptype', 'shipaddress'),
  ...keptCart,
  goEasyOTP: display.goEasyOTP!,
  poslogin: exactly('txtUName txtUPass devicetoken devicePlatform', (call) => {
    const answer = runCurrent('poslogin', call, call.fields)
    // Any other status goes back whole. Below, `Object.keys` would throw if such an answer had no
    // `payout_way`.
    if (answer.status !== 200) return answer
    const vela_shop = shops.map(({ shop_id, shop_name }) => ({ shop_id, shop_name }))
    const payout_way = Object.keys(answer.payout_way as object).join(',')
    // Some services don't name the ways to pay. Here, that goes by the role, so that tests meet both.
    return { ...only(ofTheStore, answer), vela_shop, ...(answer.role_id !== 4 && { payout_way }) }
  }),
  upload_tmp: exactly('txtToken staffemail savecartlist savekeyword', ({ fields, shop, by }) => {
    // Parsed only for the check; what is stored is the text as sent. An empty text counts as no
    // carts and passes.
    const held: { cartlist: Value }[] = JSON.parse(text(fields.savecartlist) || '[]')
    if (!held.every(({ cartlist }) => isOfEarliest(cartlist))) return refusal('No older screen could open such carts.')
    // Later sales screens couldn't open such carts, so they are stored under a key of their own.
    shop.kept.staffStates[`${by.email} styles`] = {
      bookmark: text(fields.savecartlist),
      keyword: text(fields.savekeyword),
    }
    return { status: 200 }
  }),
  download_tmp: exactly('txtToken staffemail', ({ shop, by }) => ({
    status: 200,
    bookmark: '',
    keyword: '',
    ...shop.kept.staffStates[`${by.email} styles`],
  })),
  search_product2: exactly('txtToken', ({ shop }) => {
    const product_list = styledProducts(shop)
    const vela_shop = shops.map(({ shop_id, shop_name }) => ({ shop_id, shop_name }))
    return { status: 200, total_vela_product: product_list.length, product_list, qtytotal: 0, vela_shop }
  }),
  get_wholesale_price: exactly('txtToken item_id qty', ({ fields, shop }) => ({
    status: 200,
    getprice: priceOf(shop, fields.item_id, Number(fields.qty)),
  })),
  nqrc_myid: exactly('txtToken search', (call) => {
    const answer = runCurrent('nqrc_myid', call, call.fields)
    const read = 'info_name email username user_id info_tel lv_name now_pt total_sum viewhtml'
    // `lv_off0` has to be read from `answer`, since `only` drops it from the copy.
    return { ...only(read, answer), lv_off: answer.lv_off0 }
  }),
  pos_cart: exactly(
    'txtToken carthtml hostname connentcode discount_area_html odiscount_area_html',
    ({ fields, shop }) => {
      shop.views.set(text(fields.hostname), fields)
      return { status: 300 }
    },
  ),
  checkout_pos_v2: exactly(
    'txtToken shop_id setshop checkoutprice pay_array? voucher_array? discount_type disval discount cart_list subdomain setrand staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel',
    checkout,
  ),
  getshoporderlist: exactly('txtToken orderid gettype setdate ship_tel? qrcode?', orderList),
  getreport2: exactly('txtToken gettype dcstart dcend staff_mail getall?', (call) => {
    // The payment list goes out as `totalqty`. A `totalprice` of 120 becomes `$120`, while an
    // empty or missing one stays so instead of turning into a lone dollar sign.
    const { total_offline_payment_list: totalqty, totalprice, ...answer } = report(call)
    // The total is written as it is to be shown.
    return { ...answer, totalqty, totalprice: totalprice && `$${totalprice}` }
  }),
  order_order_status_pos: exactly('txtToken order_id value my_id staff_email vcode?', (call) =>
    lockers.order_order_status_pos!.run({ ...call, fields: { ...call.fields, sale_shop: '' } }),
  ),
  update_item_qty: exactly('txtToken item_id style_name style_qty', ({ fields, shop }) => {
    const stock = stockOf(shop, '', text(fields.item_id), fields.style_name)
    if (!stock) return refuse('沒有此商品', 'No such product')
    changeStock(shop, stock.id, { item_qty: text(fields.style_qty) })
    return { status: 300 }
  }),
  update_item_sku: exactly('txtToken item_id style_name newsku', ({ fields, shop }) => {
    const stock = stockOf(shop, '', text(fields.item_id), fields.style_name)
    if (!stock) return refuse('沒有此商品', 'No such product')
    // The new code goes into `sub_barcode`, although the screen calls it a SKU.
    changeStock(shop, stock.id, { sub_barcode: text(fields.newsku) })
    return { status: 300 }
  }),
}
