import { type StaffMember, staff } from './staff/staff.ts'

export const shops = [
  { shop_id: '1', shop_name: '新馬路總店', shop_name_en: 'Avenida main shop', warehouse_id: '11' },
  { shop_id: '2', shop_name: '氹仔分店', shop_name_en: 'Taipa branch', warehouse_id: '12' },
]

export const warehouses = [
  { id: '11', warehouse_code: 'AV', warehouse_name: '總倉' },
  { id: '12', warehouse_code: 'TP', warehouse_name: '氹仔倉' },
]

export const drawers = [
  { id: '31', shop_id: '1', drawer_name: '前台錢箱 A' },
  { id: '32', shop_id: '1', drawer_name: '茶座錢箱 B' },
  { id: '41', shop_id: '2', drawer_name: '前台錢箱 A' },
  { id: '42', shop_id: '2', drawer_name: '外賣錢箱 B' },
]

/** The catalogue's categories: id, Chinese and English name, and the categories below. */
type Category = readonly [id: string, zh: string, en: string, below?: readonly Category[]]
export const categories: readonly Category[] = [
  [
    'c1',
    '茶葉',
    'Tea',
    [
      ['c11', '紅茶', 'Black tea'],
      ['c12', '烏龍茶', 'Oolong'],
      ['c13', '綠茶', 'Green tea'],
      ['c14', '普洱茶', 'Pu-erh'],
      ['c15', '花草茶', 'Flowers and herbs'],
    ],
  ],
  ['c2', '茶具', 'Teaware'],
  ['c3', '禮盒', 'Gift boxes'],
  ['c4', '飲品', 'Drinks'],
  ['c5', '手信', 'Souvenirs'],
]

/** How services write an empty list of categories. */
const none = ['', 'null', null]
const nodes = (list: readonly Category[]): unknown[] =>
  list.map(([id, , , below], at) => ({ id, children: below ? nodes(below) : none[at % 3] }))
const names = (list: readonly Category[]): unknown[] =>
  list.flatMap(([category_id, category_name, category_name_en, below]) => [
    { category_id, category_name, category_name_en },
    ...(below ? names(below) : []),
  ])
/** The tree of the catalogue's category panel; `cgid` is what a product's category holds. */
const tree = (list: readonly Category[], name: 1 | 2): unknown[] =>
  list.map(({ [name]: text, 0: cgid, 3: below }, at) => ({
    text,
    cgid,
    nodes: below ? tree(below, name) : none[at % 3],
  }))

export const saleTypes = [
  ['現售', 'On sale'],
  ['預售', 'Pre-sale'],
  ['團購', 'Group purchase'],
  ['代購', 'Purchasing'],
] as const

/** The usual payment methods, and one that the merchant has added, with a surcharge. */
const payout_way = { 現金支付: 'cash.svg', 信用卡: 'card.svg', 支付寶: 'wallet.svg', 微信支付: 'wallet.svg' }
const added = { 中銀分期: { payment_img: 'instalment.svg', payment_cost: '3' } }
/** Payment methods to their keys in a report, by which older sales screens name them. */
export const pictured: Record<string, string> = {
  現金支付: 'cash',
  中銀智慧付: 'bocpay',
  支付寶: 'alipay',
  微信支付: 'wechatpay',
  澳門通: 'macaupass',
  MPay: 'mpay',
  豐付寶: 'tfpay',
  VISA: 'visa',
  Mastercard: 'master',
  銀聯信用卡: 'unpay',
  銀聯雲閃付: 'unqp',
  Applepay: 'applepay',
  電子消費卷: 'gov',
  工銀e支付: 'icbcepay',
  永亨信用卡禮品換購: 'whcp',
  AMEX: 'amex',
  UePay: 'uepay',
}
/** The payment methods for money that staff move by hand, and for a corrected entry of a report. */
export const paymentMethods = [...Object.keys({ ...payout_way, ...added, ...pictured }), '購物禮券']

/** What a staff member's device learns at sign-in. */
export function profile(member: StaffMember): Record<string, unknown> {
  const others = staff.filter(({ role_id }) => role_id >= 4 && role_id <= 8)
  const id = String(100 + staff.indexOf(member))
  return {
    role_id: member.role_id,
    id,
    my_id: id,
    email: member.email,
    my_email: member.email,
    display_name: member.name,
    avatar: '',

    store_id: '1536',
    store_name: 'teahouse',
    store_showname: '雨前茶莊',
    store_url: 'shop.test',
    storelogo: 'logo.svg',
    shop_id: shops[0]!.shop_id,
    vela_shop: shops,
    vela_warehouse_list: warehouses,
    pos_banner_list: [{ photo_link: 'spring.svg' }, { photo_link: 'gifts.svg' }, { photo_link: 'rain.svg' }],

    newcategory: tree(categories, 1),
    newcategory_en: tree(categories, 2),
    category: nodes(categories),
    vela_category_list: names(categories),
    supplier_list: [
      { id: 's1', supplier_name: '福建茶廠' },
      { id: 's2', supplier_name: '景德鎮瓷器' },
    ],
    ...Object.fromEntries(
      saleTypes.flatMap(([zh, en], i) => [
        [`saletype${i}_text`, zh],
        [`saletype${i}_text_en`, en],
      ]),
    ),

    set_pt: 1,
    save_pt: 1,
    unit_price: 10,
    setpt: 1,
    pt_type: 0,
    get_pt: 1,
    set_pt_pay: 1,
    unit_pt: 1,
    sms_signup: 1,
    pos_qronly: 0,
    set_ecash: 1,
    set_buy_voucher: 1,
    pos_sync_stock: 1,
    pos_chg_qty: 1,

    total_mystaff: member.role_id === 7 ? 0 : others.length,
    mystaff_list: member.role_id === 7 ? [] : others.map(({ email }) => ({ email })),
    payout_way,
    // Older sales screens get only the picture of an added method.
    addon_payment_way: Object.fromEntries(Object.entries(added).map(([label, way]) => [label, way.payment_img])),
    addon_payment_way_v2: added,
    addon_payment_way_v2_en: added,
  }
}
