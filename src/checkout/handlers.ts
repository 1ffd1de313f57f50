/*
 * Joins the rows of four checkout modules into one list, in the order given.
 */
import type { Row } from '../pos.ts'
import { amountsRows } from './amounts.ts'
import { checkoutRows } from './checkout.ts'
import { keyboardRows } from './keyboard.ts'
import { submitRows } from './submit.ts'

export const checkoutHandlers: Row[] = [...checkoutRows, ...submitRows, ...keyboardRows, ...amountsRows]
