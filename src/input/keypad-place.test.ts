/*
 * Checks where the keypad goes for given sizes, without a page to measure.
 */
import { expect, it } from 'vitest'
import { place } from './keypad-place.ts'

const desk = { width: 1280, height: 800 }
const phone = { width: 390, height: 844 }
const digits = { width: 340, height: 210 }
const letters = { width: 720, height: 340 }
const box = (left: number, top: number, right: number, bottom: number) => ({ left, top, right, bottom })

// Beside the dialog, 920 + 340 + 16 fits into 1280, so left is 928. The letters are too wide and
// go to 800 - 340 - 8 = 452. On the phone the lowest top is 626, which would cover a field ending
// at 748, so the keypad goes to 700 - 210 - 8 = 482.
it.each([
  ['beside a dialog', digits, box(380, 332, 900, 380), box(360, 235, 920, 565), desk, true, [928, 332]],
  [
    'at the foot, where a dialog makes room',
    letters,
    box(380, 500, 900, 548),
    box(360, 235, 920, 565),
    desk,
    true,
    [280, 452],
  ],
  ['at the foot, below the field', digits, box(12, 100, 378, 148), box(0, 0, 390, 770), phone, false, [25, 626]],
  ['above a field at the foot', digits, box(12, 700, 378, 748), box(0, 0, 390, 770), phone, false, [25, 482]],
])('lies %s', (_, pad, field, around, view, makesRoom, [left, top]) => {
  expect(place(pad, field, around, view, makesRoom)).toEqual({ left, top })
})
