/*
 * Ties clicks on the Star printer's controls to their handlers, four given by name and
 * `pick_star_printer` as a function.
 */
import type { Row } from '../../pos.ts'
import { pick_star_printer } from './setup.ts'

export const starHandlers: Row[] = [
  ['click', '[data-dialog=printers], #find_star', 'on_mpop_click'],
  ['click', '.btprint', pick_star_printer],
  ['click', '#connect_mpop', 'on_connect_mpop_click'],
  ['click', '#btnStarOpenDrawer', 'on_btnStarOpenDrawer_click'],
  ['click', '#btn_printer_disconnect', 'on_btn_printer_disconnect_click'],
]
