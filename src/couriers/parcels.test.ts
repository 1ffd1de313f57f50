/*
 * Checks how ticked orders become waybill requests: one for each order, one for all, or one for
 * each phone. The cases differ in whose receiver is sent and in how the delivery id is composed.
 */
import { expect, it } from 'vitest'
import type { Listed } from '../orders/list/order-row.ts'
import { mergedWaybill, type ParcelForm, separateWaybills, waybillsByPhone } from './parcels.ts'

const order = (order_id: number, ship_tel: string, place = '12') =>
  ({ order_id, ship_tel, ship_name: `N${order_id}`, ship_type: `kavo${place}` }) as Listed
const form = { kavo_receiver_name: 'Ann', kavo_receiver_mobile: '66' } as ParcelForm

it('makes a waybill for each order, with its own receiver', () => {
  const { todo, fields } = separateWaybills([order(7, '61'), order(8, '62'), order(9, '61')], '15', form)
  expect([todo, fields.delivery_id, fields.kavo_id, fields.order_id_array]).toEqual([
    'kavo_order_multiple',
    '157m3m3',
    '12',
    ['7', '8', '9'],
  ])
  // The form has a receiver, but the field must be absent, not just empty.
  expect('kavo_receiver_name' in fields).toBe(false)
})

it('sends all orders in one parcel to the receiver of one of them', () => {
  // The place, 5, comes from order 7, the reference, while the delivery id begins with order 8,
  // the last one.
  const { fields } = mergedWaybill([order(7, '61', '5'), order(8, '62')], '7', form)
  expect(fields).toMatchObject({ delivery_id: '8m2', kavo_id: '5', kavo_receiver: '7', kavo_receiver_name: 'Ann' })
})

it('puts orders with the same phone into one parcel, and each order without a phone into its own', () => {
  const parcels = waybillsByPhone(
    [order(6, '+853 1'), order(7, '62'), order(8, ''), order(9, '62'), order(10, '')],
    '15',
    form,
  )
  const seen = parcels.map(({ fields: { kavo_receiver_mobile, kavo_receiver_name, delivery_id, order_id_array } }) =>
    [kavo_receiver_mobile, kavo_receiver_name, delivery_id, order_id_array].join(' '),
  )
  // The group 62 comes first because objects list whole-number keys before others. Its m5 counts
  // all five orders, not the two in the parcel. Orders without a phone send an empty one, never
  // their group key.
  expect(seen).toEqual(['62 N7 157m5 7,9', '+853 1 N6 156 6', ' N8 158 8', ' N10 1510 10'])
  expect(parcels[0]!.fields.kavo_id_array).toEqual({ 62: ['7', '9'], '+853 1': ['6'], '-8': ['8'], '-10': ['10'] })
})
