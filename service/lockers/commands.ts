/*
 * Answers the commands of the parcel locker page: listing parcels by state or site, taking them
 * in, moving them on, quoting costs, topping up merchants and printing slips. Lookups go through
 * parcelsOf, which first brings states in line with the orders, and forStaff checks the account's
 * role before a locker command runs. Parcels and merchants live in shop.kept.lockers and are
 * changed in place. Credits are taken off only in takeIn; contents merely works out what the
 * chosen orders cost.
 */
import { either } from '../../src/devices/simulated/plugin.ts'
import { type Answer, type Call, type Command, type Commands, command, text } from '../command.ts'
import { orders } from '../orders/commands.ts'
import { standing } from '../orders/order-book.ts'
import { type Order, record } from '../orders/orders.ts'
import type { Shop } from '../shop.ts'
import { supervisorCode } from '../staff/staff.ts'
import { goods, type Merchant, orderOf, type Parcel, type ParcelState, sites, totalOf } from './parcels.ts'

/**
 * Prices in Credits. perOrder is due for each parcel that is taken in, perFetch once for each
 * merchant and fetch day.
 */
const perOrder = 10
const perFetch = 20

const refuse = (zh: string, en: string): Answer => ({ status: 600, message: `${zh}\n${en}`, msg: `${zh}\n${en}` })

/** Only the owner and the staff of the parcel lockers may send locker commands. */
const forStaff = (needs: string, run: Command['run']): Command =>
  command(`txtToken ${needs}`, (call) =>
    [1, 10].includes(call.by.role_id) ? run(call) : refuse('權限不足', 'This account may not do that'),
  )

/** Orders can also be confirmed or cancelled on a sales screen. Parcels that merchants bring follow that. */
function parcelsOf(shop: Shop): Parcel[] {
  const { parcels } = shop.kept.lockers
  for (const parcel of parcels) {
    const { order_status } = standing(orderOf(parcel))
    // Only parcels still being brought follow their order: status B stores them, and any status
    // other than A or B cancels them. Later states are left alone, so a parcel in a locker can't
    // fall back.
    if (parcel.state === 'bringing' && order_status !== 'A')
      parcel.state = order_status === 'B' ? 'stored' : 'cancelled'
  }
  return parcels
}

/**
 * Compares strictly with the text of the id, so a number or a missing field finds nothing.
 */
const parcelOf = (shop: Shop, order_id: unknown) => parcelsOf(shop).find((parcel) => parcel.order_id === order_id)
const merchantOf = (shop: Shop, store_id: unknown) =>
  shop.kept.lockers.merchants.find((merchant) => merchant.store_id === store_id)

/** For an order paid on delivery, the service sometimes sends `pos` here, and only `pay_way_text` is right. */
const payWay = (order: Order) => (standing(order).pay_way === 'dona' ? either('dona', 'pos') : 'pos')

/**
 * Payment details come from the order's current standing, not from the parcel's own
 * payment_status, which is only its starting value.
 */
const summary = (parcel: Parcel) => ({
  order_id: Number(parcel.order_id),
  store_id: Number(parcel.store_id),
  payment_status: standing(orderOf(parcel)).payment_status,
  pay_way: payWay(orderOf(parcel)),
  pay_way_text: Object.keys(record(orderOf(parcel).fields.pay_array)).join(' + '),
  ver: 3,
  order_date: parcel.order_date,
  book_date: parcel.book_date || null,
  ship_country_text: `嵐格匯智能快遞櫃 取貨-${sites[parcel.site]}`,
  ship_tel: parcel.tel,
  total_price: totalOf(parcel),
  tolvane_timeout: Number(parcel.over48),
})

/** Lists without entries are null, as services write them. */
const listed = (entries: object[]) => (entries.length ? entries : null)

const inState = (state: ParcelState) =>
  forStaff('', ({ shop }) => {
    const { merchants } = shop.kept.lockers
    const found = parcelsOf(shop).filter((parcel) => parcel.state === state)
    // Merchants without a parcel in this state are dropped below. While all nine sample parcels
    // are still being brought, each of the three merchants has a total of 3.
    const groups = merchants.map(({ store_id, store_name }) => {
      const total = found.filter((parcel) => parcel.store_id === store_id).length
      return { store_id: Number(store_id), store_name, total }
    })
    return {
      status: 200,
      total_vela_order: String(found.length),
      vela_order_list: listed(found.map(summary)),
      store_group: listed(groups.filter(({ total }) => total)),
    }
  })

/** `from` maps a parcel's state to its next one. All other states are refused. */
const change = (from: Partial<Record<ParcelState, ParcelState>>) =>
  forStaff('order_id', ({ fields, shop }) => {
    const parcel = parcelOf(shop, fields.order_id)
    // An unknown order and a state without a successor both end up undefined here and get the same
    // refusal. Repeating a command is therefore refused too, unless the new state has its own
    // entry, as taken_back has in tolvane_post_back.
    const next = parcel && from[parcel.state]
    if (!next) return refuse('此訂單的狀態不允許這項操作', 'The state of this order does not allow that')
    parcel.state = next
    return { status: 400 }
  })

/**
 * Only a booked parcel costs a fetch. One that was taken back may still carry its book_date, but
 * that day no longer counts.
 */
const fetchOf = (parcel: Parcel) => (parcel.state === 'booked' ? parcel.book_date : '')

/** Stores a parcel in the warehouse, and charges its merchant for that. */
function takeIn(shop: Shop, parcel: Parcel, done: number): Answer {
  const merchant = merchantOf(shop, parcel.store_id)!
  const fetched = fetchOf(parcel)
  // A day that is already in the merchant's list was paid for with an earlier parcel, so only
  // perOrder is due.
  const isNew = fetched && !merchant.fetched.includes(fetched)
  const price = perOrder + (isNew ? perFetch : 0)
  // This check comes before any change, so a refusal leaves balance, days and state as they were.
  // With 35.5 Credits, the first booked parcel of a new day costs 30 and leaves 5.5; the next one
  // is refused even at 10.
  if (merchant.credit < price) {
    return refuse(
      `${merchant.store_name} 餘額不足，請先充值`,
      `${merchant.store_name} has too few Credits: top up first`,
    )
  }
  merchant.credit -= price
  if (isNew) merchant.fetched.push(fetched)
  parcel.state = 'stored'
  return { status: done }
}

const untaken = (shop: Shop, order_id: unknown): Parcel | undefined => {
  const parcel = parcelOf(shop, order_id)
  // A parcel that was taken back may enter the warehouse again, at the price of one order. Unknown
  // orders also give undefined, so callers report them as taken in already.
  return parcel && ['bringing', 'booked', 'taken_back'].includes(parcel.state) ? parcel : undefined
}
const taken = refuse('此訂單已經收件', 'This order was taken in already')

/** Lets a supervisor take in an order that isn't paid yet. */
const takeInWithCode = forStaff('order_id', ({ fields, shop }) => {
  const parcel = untaken(shop, fields.order_id)
  if (!parcel) return taken
  // The code is compared only after the state, and payment isn't looked at, as the code stands in
  // for it. Success answers 300 here, but 400 in tolvane_chk.
  if (fields.vcode !== supervisorCode) return refuse('授權驗證碼不正確', 'Wrong authorisation code')
  return takeIn(shop, parcel, 300)
})

/**
 * The title is centred and emphasised, the rows are aligned left. Rows that are false or empty are
 * left out, so callers can write a condition in place of a row.
 */
const slip = (title: string, rows: (string | false)[]) =>
  `\x1b\x1da\x01\x1bE${title}\x1bF\n\x1b\x1da\x00${'-'.repeat(32)}\n${rows.filter(Boolean).join('\n')}\n\n`

const count = <Entry>(entries: Entry[], key: (entry: Entry) => string, much: (entry: Entry) => number) => {
  const sums = new Map<string, number>()
  // Adds up per key, and the Map keeps the order in which keys first appear. Entries of 2 and 1
  // for T2001 give one pair with 3.
  for (const entry of entries) sums.set(key(entry), (sums.get(key(entry)) ?? 0) + much(entry))
  return [...sums]
}

/** The goods and lockers of the chosen orders, and what they cost. The balance is that of the first order's merchant. */
function contents({ fields, shop }: Call): Answer {
  const ids = Array.isArray(fields.order_id) ? fields.order_id : []
  const parcels = ids.map((id) => parcelOf(shop, id)).filter((parcel) => !!parcel)
  // One unknown id refuses the whole request, and so does an order_id that isn't a list.
  if (!parcels.length || parcels.length < ids.length) return refuse('找不到訂單', 'There is no such order')
  const merchant = merchantOf(shop, parcels[0]!.store_id)!
  // The set makes parcels that are fetched on the same day count once, and days already charged
  // are left out.
  const fetches = new Set(parcels.map(fetchOf).filter((day) => day && !merchant.fetched.includes(day)))
  const items = count(
    parcels.flatMap(({ lines }) => lines),
    ({ item_code }) => item_code,
    ({ item_qty }) => item_qty,
  )
  // Three parcels over two new days make 40 for fetching and 30 for the orders, 70 in total.
  // Without ext_pay, the fetches are left out of the total.
  const dfee = fields.ext_pay === '1' ? perFetch * fetches.size : 0
  // Any type but 0 and 1 gives no title, and then print_mpos has no slip either.
  const title = { 0: '發票 Invoice', 1: '收據 Receipt' }[text(fields.type)]
  return {
    status: 200,
    result: items.map(([code, item_qty]) => ({ ...goods[code], item_qty })),
    return_ship: count(
      parcels,
      ({ site }) => sites[site]!,
      () => 1,
    ).map(([name, qty]) => ({ name, qty })),
    store_id: Number(merchant.store_id),
    credit: merchant.credit.toFixed(2),
    dfee: String(dfee),
    print_mpos:
      title &&
      slip(`${merchant.store_name}\n${title}`, [
        ...parcels.map((parcel) => `CO#${parcel.store_id}${parcel.order_id}  $${totalOf(parcel)}`),
        `${parcels.length} x ${perOrder} Credits`,
        dfee > 0 && `上門收件 ${dfee} Credits`,
        `合計 Total ${parcels.length * perOrder + dfee} Credits`,
      ]),
  }
}

function topUp({ fields, shop }: Call): Answer {
  const merchant: Merchant | undefined = merchantOf(shop, fields.store_id)
  const credit = text(fields.credit)
  if (!merchant) return refuse('找不到商家', 'There is no such merchant')
  // Accepts digits with at most two decimals, so signs and exponents are refused. The second test
  // catches 0 and 0.00, which the pattern lets through.
  if (!/^\d+(\.\d\d?)?$/.test(credit) || !Number(credit)) return refuse('充值金額不正確', 'That is no amount')
  merchant.credit += Number(credit)
  const rows = [`充值 Top-up ${credit} Credits`, `餘額 Balance ${merchant.credit.toFixed(2)} Credits`]
  return { status: 200, credit: merchant.credit, print_mpos: slip(merchant.store_name, rows) }
}

export const lockers: Commands = {
  tolvane_chkntakeA: inState('bringing'),
  tolvane_chkntakeB: inState('booked'),
  tolvane_chkntakeimport: inState('stored'),
  tolvane_postok: inState('in_locker'),
  tolvane_postreturn: inState('taken_back'),

  vela_tolvane_all: forStaff('', ({ shop }) => {
    const stored = parcelsOf(shop).filter(({ state }) => state === 'stored')
    // Sites without stored parcels stay in the list with 0, unlike merchants in the store groups.
    const total = (id: string) => stored.filter(({ site }) => site === id).length
    return {
      status: 200,
      result: Object.entries(sites).map(([id, name]) => ({ id: Number(id), name, total: total(id) })),
    }
  }),
  tolvane_postlocation: forStaff('sl_id', ({ fields, shop }) => {
    const found = parcelsOf(shop).filter(({ state, site }) => state === 'stored' && site === fields.sl_id)
    return {
      status: 200,
      total_vela_order: found.length,
      vela_order_list: listed(found.map(summary)),
      sploc_info: `<p>${sites[text(fields.sl_id)] ?? ''}</p>`,
    }
  }),

  tolvane_chk: forStaff('order_id', ({ fields, shop }) => {
    const parcel = untaken(shop, fields.order_id)
    // An unpaid order gets 500 below and stays where it is. It can still be stored by
    // order_order_status_pos with value A and a supervisor's code.
    if (!parcel) return taken
    return standing(orderOf(parcel)).payment_status === 'A' ? { status: 500 } : takeIn(shop, parcel, 400)
  }),
  order_order_status_pos: command('txtToken order_id value my_id staff_email', (call) =>
    // Sales screens change an order's status with this command. The locker page can send a supervisor's code to store a parcel.
    (call.fields.value === 'A' && 'vcode' in call.fields && parcelOf(call.shop, call.fields.order_id)
      ? takeInWithCode
      : orders.order_order_status_pos!
    ).run(call),
  ),
  tolvane_post: change({ stored: 'in_locker' }),
  tolvane_post_ok: change({ in_locker: 'picked_up' }),
  tolvane_post_back: change({ in_locker: 'taken_back', taken_back: 'handed_back' }),
  cancelbook: change({ booked: 'cancelled' }),
  over48: forStaff('order_id', ({ fields, shop }) => {
    const parcel = parcelOf(shop, fields.order_id)
    if (!parcel) return refuse('找不到訂單', 'There is no such order')
    // This is a switch: sending the command twice restores the old value, and the answer tells the
    // new one as 0 or 1.
    parcel.over48 = !parcel.over48
    return { status: 400, newtimeout: Number(parcel.over48) }
  }),

  comfirm_list: forStaff('order_id ext_pay', contents),
  add_credits: forStaff('credit store_id', topUp),
  tolvane_print_label: forStaff('order_id type', ({ fields, shop }) => {
    const parcel = parcelOf(shop, fields.order_id)
    if (!parcel || fields.type !== 'bt') return refuse('找不到訂單', 'There is no such order')
    const number = `CO#${parcel.store_id}${parcel.order_id}`
    return { status: 400, bt_print: `${number}\n${sites[parcel.site]}\nTEL ${parcel.tel}\n${totalOf(parcel)}\n\n` }
  }),

  gettolvaneorder: forStaff('order_id', ({ fields, shop }) => {
    const parcel = parcelOf(shop, fields.order_id)
    if (!parcel) return { status: 300 }
    return {
      status: 200,
      order_product: parcel.lines.map(({ item_code, item_qty }) => {
        // Gives each product an arr_date, empty where the goods have none, as with T2002.
        const { arr_date = '', ...item } = goods[item_code]!
        return { item_code, arr_date, ...item, item_qty }
      }),
      store_url: merchantOf(shop, parcel.store_id)!.store_url,
    }
  }),
}
