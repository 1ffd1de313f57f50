/*
 * Composes one receipt from a sale with discounts, a fee and two payments, checks the printer
 * commands at its start and end, and compares the remaining text section by section.
 */
import { expect, it } from 'vitest'
import type { Cart } from '../sale/types.ts'
import { order } from './offline-fixture.ts'
import { offlineReceipt } from './receipt.ts'

const line = { itemtype: 0, sub_barcode: null, sub_sku: '' }
/**
 * The first name hides control characters that could start a printer command. The expected text
 * below keeps the harmless "p" but not the characters around it.
 */
const cart_list = {
  'A-1': { ...line, item_name: '阿薩姆\x1bp\x00紅茶', sub_name: '罐裝', item_price: 617.25, item_qty: 2 },
  d_2: { ...line, item_name: '茶包', sub_name: '', item_price: 0, item_qty: 1, sub_barcode: '489', sub_sku: 'T1' },
} as unknown as Cart

it('composes a receipt whose texts are never commands', () => {
  const sale = { ...order('aB3x9Z'), cart_list, shop_name: '新馬路總店', offline_ship_tel: '66123456' }
  // The amounts agree: 617.25 × 2 = 1234.5, less 23.45 and 100, plus 10, less 0.05, gives 1121.
  // The dropped 0.05 is printed rounded, as 0.1.
  const text = offlineReceipt(
    {
      ...{ ...sale, checkoutprice: '1121.00', discard_floor_val: '0.05', other_fee: '10' },
      pay_array: { 現金支付: '1000', VISA: '121.0' },
      discount_info_array: { 0: { discount_amount: 100, discount_type: '0' }, 1: { discount_amount: 0 } },
      coupon_discount_info_array: { 0: { coupon_code: 'TEA', coupon_discount_amount: 23.45 } },
    },
    { storeId: '1536', typeNames: ['現售'], now: new Date(2025, 2, 7, 9, 5, 3) },
  )
  // These two don't fit the pattern below, a control character, a letter and one more character,
  // so they are checked and removed separately.
  const [codePage, cut] = ['\x1b\x1dt\x00', '\x1dVB\x1e']
  expect([text.startsWith(`${codePage}\n`), text.endsWith(`${cut}\n`)]).toEqual([true, true])
  // Without the printer's other commands, each of which has one number behind its letter.
  const plain = text
    .replace(codePage, '')
    .replace(cut, '')
    .replace(/[^\P{Cc}\n\t][!a-zA-Z]./gsu, '')
  expect(plain.split(`${'-'.repeat(47)}\n`)).toEqual([
    '\n新馬路總店\n\nReceipt(*離線*)\n\n落單日期 :2025-3-7 9:5:3\n',
    '【臨時編號】　CO#1536202537 aB3x9Z\n【會員】　66123456\n\n【訂購內容】\n' +
      ' 1. 現售阿薩姆p紅茶罐裝\n\n$　617.25 × 2 \t\t\t$ 1,234.50\n' +
      ' 2. 現售茶包\n　　條碼:489　(T1)\n$　0 × 1 \t\t\t$ 0.00\n',
    '商品小計:　　\t$ 1234.5\n優惠券: \t-$ 23.45\n折扣優惠: \t-$ 100\n其他費用: \t$ 10\n捨棄小數點: \t$ 0.1\n',
    '總計:　　\t$ 1121\n',
    '【支付方式】\n現金支付[$ 1000] VISA[$ 121] \n\n',
    '新馬路總店\n\n謝謝支持及購買,歡迎下次光臨!\n打印日期: 2025-03-07 09:05:03\n\n\n\n',
  ])
})
