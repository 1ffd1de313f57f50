import { text } from '../command.ts'
import type { Fields } from '../form.ts'

export interface StaffMember {
  email: string
  password: string
  name: string
  /** 1 owner, 2 no store, 4 to 6 sales, 7 and 8 limited, 10 parcel lockers; 0: may not use the sales screen. */
  role_id: number
}

export const staff: StaffMember[] = [
  { email: 'owner@shop.test', password: 'demo', name: '陳店東 Olivia', role_id: 1 },
  { email: 'cashier@shop.test', password: 'demo', name: '李小玲 Ling', role_id: 4 },
  { email: 'second@shop.test', password: 'demo', name: '王志強 Keung', role_id: 5 },
  { email: 'manager@shop.test', password: 'demo', name: '張美儀 Mei', role_id: 6 },
  { email: 'parttime@shop.test', password: 'demo', name: '何子軒 Hin', role_id: 7 },
  { email: 'trainee@shop.test', password: 'demo', name: '林可兒 Kelly', role_id: 8 },
  { email: 'guest@shop.test', password: 'demo', name: '訪客 Guest', role_id: 2 },
  { email: 'lockers@shop.test', password: 'demo', name: '格仔櫃 Lockers', role_id: 10 },
  { email: 'office@shop.test', password: 'demo', name: '文員 Office', role_id: 0 },
]

/** Whose e-mail and password these are. */
export const withPassword = ({ txtUName, txtUPass }: Fields): StaffMember | undefined =>
  staff.find(({ email, password }) => email === text(txtUName).trim().toLowerCase() && password === txtUPass)

/** The code that a supervisor types where other staff may not act alone. */
export const supervisorCode = '2580'

/** What the owner has put on hold for a member at an older till: tea at its export price, and a pot for less. */
const onOlderTill = {
  cartlist: {
    'A-11041': {
      ...{ itemtype: '0', item_id: '104', stock_id: '11041', sub_sku: 'T104-1', sub_barcode: '4890000104015' },
      ...{ item_name: '大吉嶺春摘', sub_name: '50g', item_img: 'jar-2.svg', item_inStock: 9, super_price: '0' },
      ...{ item_qty: 1, item_o_price: 138, item_subototal: 138, item_price: 122, item_subtotal: 122 },
      ...{ item_ptu: 0, item_pt: 12 },
    },
    'A-12011': {
      ...{ itemtype: '0', item_id: '201', stock_id: '12011', sub_sku: 'T201-1', sub_barcode: '4890000201011' },
      ...{ item_name: '青瓷茶壺', sub_name: '350ml', item_img: 'pot-4.svg', item_inStock: 8, super_price: '0' },
      ...{ item_qty: 1, item_o_price: 228, item_subototal: 228, item_price: 200, item_subtotal: 200 },
      ...{ item_ptu: 0, item_pt: 22, item_price_nochg: 220, item_subtotal_nochg: 220 },
    },
  },
  save_date: '2023年12月5日9時3分7秒',
  searchmeminfo: '66000128',
}

/** All staff have chosen to see four products in each row, except the trainee, who is new. */
export const sampleStates: Record<string, Record<string, string>> = Object.fromEntries(
  staff.filter(({ role_id }) => role_id !== 8).map(({ email }) => [email, { item_col: '3' }]),
)
sampleStates['owner@shop.test']!.bookmark = JSON.stringify([onOlderTill])
