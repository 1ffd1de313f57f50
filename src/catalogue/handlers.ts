/*
 * Gathers the event rows of the catalogue: search, keywords, prices and barcodes are listed here,
 * while product choices and the cart are spread in from their own tables. A row names an action,
 * or holds a function that prepares its argument or checks for Enter first.
 */
import { isEnter, pos, type Row } from '../pos.ts'
import { cartHandlers } from './cart-handlers.ts'
import { choiceHandlers } from './choice-handlers.ts'

/**
 * The search text is selected from a timer, once the browser has dealt with the focus. Otherwise
 * the click that gave the focus could set the caret and undo the selection.
 */
export const catalogueHandlers: Row[] = [
  ['click', '.research_btn', 'download_product'],

  // the search
  ['change', '#search_input', 'on_search_input_change'],
  ['keyup', '#search_input', 'on_search_input_keyup'],
  // What is typed after a scan replaces the code.
  ['focusin', '#search_input', (field) => setTimeout(() => field.select())],
  ['click', '#hitext', 'on_hitext_click'],
  ['click', '.setsitem', 'on_setsitem_click'],
  ['click', '.setsitem_pt', 'on_setsitem_pt_click'],
  ['click', '.setsitem_addon', 'on_setsitem_addon_click'],
  ['click', '.category_class', 'on_category_class_click'],

  // saved keywords
  ['click', '#searchtag_btn', 'on_searchtag_btn_click'],
  ['click', '#savekeyword', 'on_savekeyword_click'],
  ['click', '.delkeyword', 'on_delkeyword_click'],

  // prices
  ['click', '#pricechg_btn', 'on_pricechg_btn_click'],
  ['click', '.show_wholesale_price', ({ dataset }) => pos.show_wholesale_price(dataset.item_id!)],

  // barcodes
  ['click', '.chgsku', 'on_chgsku_click'],
  ['click', '#grenewsku', 'on_grenewsku_click'],
  ['click', '#chgskubtn', 'change_bar_code'],
  ['keyup', '#newsku, #newskus', (_, event) => isEnter(event) && pos.change_bar_code()],

  ...choiceHandlers,
  ...cartHandlers,
]
