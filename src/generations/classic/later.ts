/**
 * What came after these screens, by what it is for: the controls that lead there. A screen that had some of it already
 * takes those out: `const { buyingAgain, ...lacks } = later`.
 */
export const later = {
  sellingWithoutNetwork: '#offline_mode, #offline_state, #get_orderdetail_offline, #get_reportarea_offline',
  paymentTerminal: '.macaupass_ecr_tab',
  /** With what moves in them besides expenses, and the end of a shift. */
  cashDrawers: '#drawer_id, .and_drawer, #r_ol_moneyout .kinds, #get_handover, #inventory_report',
  reportCorrections: '.edit_offlinepaymtn_date, .edit_offlinepaymtn_info, .report .legend',
  stockTake: '#inventory_order_list',
  productLabels: '#print_label-modal',
  waybills: '.kavo_create, #kavo_order_info_area, #prnt_label_kavo',
  cutFractions: '#discard_floor',
  heldCartsThatGo: '#tmp_cart_auto_clean',
  offers: '.setsitem_pt, .setsitem_addon',
  lineRemarks: '#edit_arr_date',
  /** From in stock to another one. */
  saleTypeOfLine: '.chgitemtype.plain, #line_sale_type',
  /** With the choice of other gifts than a rule gives first. */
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

/** What came with the seventh generation: the six before it lacked this too. */
export const laterThanSixth = {
  ...later,
  couponList: '.coupon_list',
  pointsOfOrder: '#order_pt_get',
}

/** What came with the sixth. */
export const laterThanFifth = {
  ...laterThanSixth,
  creditByPhone: '#voucher_buy_form .tabs, #voucher_payModal .tabs',
  refundsAsCredit: '#refund_voucher_modal',
  returns: '#return_product',
  reportOnPaper: '#print_report',
  rangesOfDates: '#date_range, #setdate_end',
  bankTransfers: '.get_transfer_order',
}

/** What came with the fifth. */
export const laterThanFourth = {
  ...laterThanFifth,
  choicesOfCatalogue: '#sync_stock, #item_col',
}

export const controls = (lacks: Record<string, string>): string => Object.values(lacks).join(', ')
