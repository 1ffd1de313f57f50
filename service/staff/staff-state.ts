/*
 * Keeps the state of a staff member's sales screen and lists the drawers of a shop. `upload_tmp`
 * writes to `kept.staffStates` and `download_tmp` reads from it, both under the e-mail of the
 * token's owner, after `notTheirs` has compared it with the one in the request.
 */
import { type Commands, command, refusal, text } from '../command.ts'
import { drawers } from '../store.ts'
import type { StaffMember } from './staff.ts'

/** Staff may read and change their own state alone. */
const notTheirs = (email: unknown, by: StaffMember) =>
  email !== by.email && refusal(`${by.email} may not touch the state of ${text(email)}.`)

/**
 * This one text gives both the fields that `upload_tmp` requires and the keys that it stores, so a
 * name added here must be sent by every page that uploads.
 */
const settings = 'sync_stock item_col discard_floor drawer_id tmp_cart_auto_clean'

export const staffState: Commands = {
  upload_tmp: command(
    `txtToken staffemail savecartlist savekeyword warehouse_id print_qty ${settings} pos_lang`,
    ({ fields, shop, by }) => {
      const state = Object.fromEntries(settings.split(' ').map((name) => [name, text(fields[name])]))
      const refused = notTheirs(fields.staffemail, by)
      if (refused) return refused
      // The whole state is replaced, not merged.
      shop.kept.staffStates[by.email] = {
        ...state,
        bookmark: text(fields.savecartlist),
        keyword: text(fields.savekeyword),
        print_qty: JSON.stringify(fields.print_qty),
        lang: text(fields.pos_lang),
      }
      return { status: 200 }
    },
  ),

  download_tmp: command('txtToken staffemail warehouse_id', ({ fields, shop, by }) => {
    const state = shop.kept.staffStates[by.email]
    // New staff have no state yet. Services say that with any status.
    return notTheirs(fields.staffemail, by) || (state ? { status: 200, ...state } : { status: 500 })
  }),

  get_drawer: command('getToken txtToken clang shop_id', ({ fields }) => {
    const pos_drawer_list = drawers.filter(({ shop_id }) => shop_id === fields.shop_id)
    return pos_drawer_list.length ? { status: 300, pos_drawer_list } : { status: 400 }
  }),
}
