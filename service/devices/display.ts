/*
 * Serves customer displays: signing in, the cart that a till shows, the products to browse, and
 * text messages that prove a phone number. Carts come from `shop.views`, where they are found by
 * hostname. `smsctm3` and `bindPhone` work in turn through `shop.texted`: the first adds a phone,
 * and the second accepts only phones in it.
 */
import type { StockRecord } from '../../src/sale/types.ts'
import { type Commands, command, refuse, text } from '../command.ts'
import type { Fields } from '../form.ts'
import { products } from '../products/catalogue.ts'
import type { Shop } from '../shop.ts'
import { withPassword } from '../staff/staff.ts'
import { profile, warehouses } from '../store.ts'

/** What a display learns of the merchant when it signs in. */
const ofTheStore = [
  ...['store_id', 'store_name', 'store_showname', 'store_url', 'newcategory', 'storelogo', 'pos_qronly'],
  'pos_banner_list',
]
const ofTheStaff = ['role_id', 'id', 'email', 'display_name', 'my_email', 'avatar']

/** A product as customers browse it. Each variant is a style with its own barcode and stock. */
export function openProduct([first, ...others]: StockRecord[]) {
  // A product with a single record has no styles, so `lt_item_style` is empty and `item_style` is
  // `{}`. Two records named Large and Small give `{"Large":"111","Small":"112"}` for their
  // barcodes. The names are keys, so of two equal ones the later counts.
  const variants = others.length ? [first!, ...others] : []
  const styles = (value: (variant: StockRecord) => unknown) =>
    JSON.stringify(Object.fromEntries(variants.map((variant) => [variant.sub_name, value(variant)])))
  const { item_id, item_name, item_name_en, item_category, main_photo } = first!
  return {
    item_id,
    item_name,
    item_name_en,
    item_code: `T${item_id}`,
    item_no: first!.sub_barcode,
    item_category,
    main_photo,
    lt_item_style: variants.length ? styles(({ sub_barcode }) => sub_barcode) : '',
    item_style: styles(({ item_qty }) => item_qty),
  }
}

/** No text message is really sent: the code is the last four digits of the phone number. */
const codeTextedTo = (phone: string): string => phone.slice(-4)

export const display: Commands = {
  goEasyOTP: command('now_domain', ({ shop }) => ({ status: 200, opt: shop.realtime.password() })),

  poslogin_c: command('txtUName txtUPass devicetoken devicePlatform', ({ fields }) => {
    const member = withPassword(fields)
    if (!member) return refuse('電郵或密碼不正確', 'Wrong e-mail or password')
    const known = profile(member)
    // Role 2 gets only its own details, other roles the merchant's too. Copying by name keeps the
    // rest of the profile out of the answer.
    const told = member.role_id === 2 ? ofTheStaff : [...ofTheStaff, ...ofTheStore]
    return { status: 200, ...Object.fromEntries(told.map((name) => [name, known[name]])) }
  }),

  get_pos_cart: command('hostname connentcode', ({ fields, shop }) => {
    const view = shop.views.get(text(fields.hostname))
    // An unknown hostname and a wrong code get the same answer, so a display can't tell which it
    // was.
    if (!view || view.connentcode !== fields.connentcode) return { status: 404 }
    const { carthtml, price_option_area, discount_area_html, odiscount_area_html } = view
    return { status: 200, carthtml, price_option_area, discount_area_html, odiscount_area_html }
  }),

  search_product_open: command('store_url', ({ shop }) => {
    // Stock is that of the first warehouse alone, whichever shop the display stands in.
    const product_list = [...products(shop, warehouses[0]!.id).values()].map(openProduct)
    return { status: 200, total_vela_product: product_list.length, qtytotal: product_list.length, product_list }
  }),

  smsctm3: command('hostname connentcode phone country_code store_id', ({ fields, shop }) => {
    const phone = text(fields.phone)
    if (!/^\d+$/.test(phone)) return { status: 400, getresult: '0001' }
    // Takes eight digits that begin with 4, 5 or 6: `61234567` passes and `21234567` fails.
    // Anything but digits was already turned down above, with another result.
    if (!/^[456]\d{7}$/.test(phone)) return { status: 400, getresult: 'Status - Fail (send error - 11)' }
    shop.texted.add(phone)
    return { status: 200, getresult: 'Status - Success' }
  }),
}

/** Binds a phone to the member with this e-mail, once its owner has typed the code that was sent to it. */
export function bindPhone(shop: Shop, fields: Fields): string {
  const [phone, code, email] = [text(fields.phone), text(fields.code), text(fields.mem_email)]
  // For `61234567` the code is `4567`, but it counts only after a message was asked for. A wrong
  // code leaves the phone in the set, so that it can be typed again.
  if (!shop.texted.has(phone) || code !== codeTextedTo(phone)) return '驗證碼不正確 Wrong code'
  // The field may hold a phone number instead of an e-mail. An empty one is ruled out first, or it
  // would match a member who has no e-mail or phone.
  const member = shop.kept.members.find((member) => email && [member.email, member.tel].includes(email))
  if (!member) return '沒有此會員 No such member'
  // The member's own present number is no conflict, so binding it again works.
  if (shop.kept.members.some((other) => other !== member && other.tel === phone)) {
    return '此電話已屬另一會員 This phone belongs to another member'
  }
  // Each message binds once: for another binding, the phone has to be texted again.
  shop.texted.delete(phone)
  member.area = '853'
  member.tel = phone
  shop.save()
  return 'OK\n'
}
