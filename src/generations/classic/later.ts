/**
 * The controls that older sales screens lack, by feature. A screen that has a feature leaves it out:
 * `const { buyingAgain, ...lacks } = later`.
 */
export const later = {
  sellingWithoutNetwork: '#offline_mode, #offline_state, #get_orderdetail_offline, #get_reportarea_offline',
  paymentTerminal: '.macaupass_ecr_tab',
  /** The end of a shift, and cash movements other than expenses, came with cash drawers. */
  cashDrawers: '#drawer_id, .and_drawer, #r_ol_moneyout .kinds, #get_handover, #inventory_report',
  reportCorrections: '.edit_offlinepaymtn_date, .edit_offlinepaymtn_info, .report .legend',
  stockTake: '#inventory_order_list',
  productLabels: '#print_label-modal',
  waybills: '.kavo_create, #kavo_order_info_area, #prnt_label_kavo',
  cutFractions: '#discard_floor',
  heldCartsThatGo: '#tmp_cart_auto_clean',
  offers: '.setsitem_pt, .setsitem_addon',
  lineRemarks: '#edit_arr_date',
  /** Older sales screens can change a pre-sale to a sale from stock, but not back. */
  saleTypeOfLine: '.chgitemtype.plain, #line_sale_type',
  /** The choice among the gifts that a rule offers. */
  otherGifts: '.change_discount_product',
  joiningPointsPlan: '.pt_auto_save_html, .pt_auto_save_add',
  leavingPointsPlan: '.pt_auto_save_cancel',
  buyingAgain: '#add_order_product',
  discountsOnRegularPrices: '#discount_sp',
  choiceOfCouponOwner: '#discount_coupon_member',
  saleTypeOfCoupon: '.change_coupon_type',
  newMembers: '[data-dialog=add_member_modal]',
  returnFees: '.returns .fees',
  creditByPhone: '#voucher_buy_form .tabs',
  creditGivenBack: '#return_checkout_voucher',
  sunmiDevices: '#sunmi_area',
  appVersion: '#app_version',
}

/** What the first six generations lacked: what came with the seventh, and later. */
export const laterThanSixth = {
  ...later,
  couponList: '.coupon_list',
  pointsOfOrder: '#order_pt_get',
}

export const laterThanFifth = {
  ...laterThanSixth,
  creditByPhone: '#voucher_buy_form .tabs, #voucher_payModal .tabs',
  refundsAsCredit: '#refund_voucher_modal',
  returns: '#return_product',
  reportOnPaper: '#print_report',
  writersOfMessages: '#smscontent .writer',
  rangesOfDates: '#date_range, #setdate_end',
  bankTransfers: '.get_transfer_order',
}

export const laterThanFourth = {
  ...laterThanFifth,
  choicesOfCatalogue: '#sync_stock, #item_col',
}

/** What came with the fourth generation. There was no third one. */
export const laterThanSecond = {
  ...laterThanFourth,
  coupons: '#count_coupon',
  discountsForAPart: '.discount_item_type_area, .use_lv_off',
  saleOfCredit: '.voucher_modal',
  expensesGivenBack: '[data-dialog=return_pay]',
  severalReceipts: '#receipt_qty, #receipt_title0, #receipt_title1, #receipt_title2, #upload_print_qty',
}

/** What the first generation lacked, and the second one in its earliest version. */
export const laterThanFirst = {
  ...laterThanSecond,
  payingWithCredit: '.call_voucher_pay, #voucher_total_sum',
  expenses: '[data-dialog=r_ol_moneyout]',
  reportsOfOthers: '#staff_id',
  paymentOfTickedOrders: '.totaloffpayment_area',
  ordersToPickUp:
    '#actforpickup, #order_member_input, #order_member_pick, #order_member_qrcode_input, #order_member_qrcode',
}

export const controls = (lacks: Record<string, string>): string => Object.values(lacks).join(', ')
