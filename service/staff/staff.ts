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

/** What a supervisor types where others may not act alone. */
export const supervisorCode = '2580'

/** Those who have worked here before have set four products in a row; the trainee is new to the sales screen. */
export const sampleStates: Record<string, Record<string, string>> = Object.fromEntries(
  staff.filter(({ role_id }) => role_id !== 8).map(({ email }) => [email, { item_col: '3' }]),
)
