/** Rows of keys. A word stands for a key that does something else than type itself. */
export const layouts = {
  number: ['7 8 9 back', '4 5 6 accept', '1 2 3 0 .'],
  letters: [
    '1 2 3 4 5 6 7 8 9 0 back',
    'q w e r t y u i o p',
    'a s d f g h j k l accept',
    'shift z x c v b n m @ . shift',
    'symbols space _ -',
  ],
  capitals: [
    'Q W E R T Y U I O P back',
    'A S D F G H J K L accept',
    'shift Z X C V B N M @ . shift',
    'symbols space _ -',
  ],
  symbols: ['1 2 3 4 5 6 7 8 9 0 back', "` | { } % ^ * / ' accept", 'more $ & ~ # = + . more', 'letters space ! ?'],
  more: ['[ ] { } ‹ › ^ * " , back', '\\ | / < > $ £ ¥ • accept', 'symbols € & ~ # = + . symbols', 'letters space ! ?'],
} as const

export type Layout = keyof typeof layouts

export const captions: Record<string, string> = {
  back: '←',
  shift: '⇧',
  letters: 'ABC',
  symbols: '.?123',
  more: '#+=',
  space: ' ',
}

/** The fields that have a keypad: with digits alone, or with letters as well. */
export const numeric =
  '#amount, #discount_p, #discount_c, #payamtinput, #payout_amount, #payin_amount, #pay_return_amount, #order_input, ' +
  '#pay_out_cash_val, #pay_in_cash_val, #handover_pay_val, .edit_inventory_qty, ' +
  '#ipadcode, #cartitem_qty, #print_label_qtys, #shiptelval, #cnewqty, #newqty, #cnewprice, #staripadd, ' +
  '#macaupass_ecr_amount, #macaupass_ecr_reload_amount, .return_qty, #other_fee, .digits'
export const full = '#searchorderinfo, #inventory_searchorderinfo, #inputmyid, #member_search, #newsku'

/** The keypad fields whose text is used as soon as staff leave them. The others wait for a button, or are read with each key. */
export const usedAtOnce =
  '#discount_p, #discount_c, #order_input, #ipadcode, #cartitem_qty, #cnewqty, #cnewprice, #inputmyid, #member_search, ' +
  '.return_qty, .edit_inventory_qty'
