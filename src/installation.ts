/**
 * The settings of the sample shop. For another shop, `npm run build` replaces those that `installation.json` names. Addresses
 * without a host lie beside the pages.
 */
export const settings = {
  // Every shop

  /** Where the sales screen sends its commands. */
  apiurl: 'api/index10.php',
  /** Where the parcel lockers' console, `display.html` and the sales screens up to the fifth generation send commands. */
  api_url_old: 'api/get_data.php',
  /** Where pictures lie: `items/`, `page/`, `banner/`, `store_logo/`, `bankpay/`. */
  path_img: 'img/',
  /** Where the pictures of payment methods lie. */
  path_payment: 'icons/payment/',
  /** The merchant's pages on the main site, where an order can be opened in full. */
  dashboard: 'Dashboard/',
  /** Where the main site keeps the photos in the messages about an order. */
  path_sms_photo: 'img/sms_photo/',
  /**
   * The host of the main site. Staff who open the till there are sent to `productionLogin`. If that is empty, the till may run
   * on the main site itself.
   */
  mainDomain: '',
  productionLogin: '',

  // Printers on the shop's computer

  /** The module that speaks to the print manager ('' in a shop without one), and where staff can download the program. */
  print_manager: 'print-manager.js',
  print_manager_download: '',

  // Customer displays

  /** Where the displays send their commands. */
  api_url_display: 'api/index7.php',
  /** Where the main site saves a member's phone number. */
  reservedUrl: 'api/reserved.php',
  /** The sender of the codes that check a phone number, as the phone shows it. */
  smsSender: '63000000',
  /** The pictures that show customers what a member's card looks like. */
  memberCardPicture: 'icons/member-code.svg',
  memberPassPicture: 'icons/member-card.svg',
  /**
   * The realtime service between displays and sales screens ('' in a shop without displays), and the module that speaks to it:
   * none for the sample shop.
   */
  realtimeHost: 'ws',
  realtime_client: '',
  realtimeKey: 'TH-00000000000000000000000000000000',

  // The app

  /** Push notifications on iOS and on Android. */
  pushAppId: '000000000000000000000000',
  pushSenderId: '000000000000',

  // Single merchants, by their `store_id`

  /** Their staff may choose the interface language. */
  languageChoiceStores: ['1536', '2002'],
  /** Their staff may use a coupon for another sale type, such as pre-sale. */
  couponTypeStores: ['1536'],

  // Older sales screens

  /** Where they send their commands: `src/generations/addresses.ts` says which one sends where. */
  api_url: 'api/index.php',
  api_url2: 'api/index2.php',
  api_url5: 'api/index5.php',
  api_url6: 'api/index6.php',
  api_url7: 'api/index7.php',
  api_url9: 'api/index9.php',
  /** Where those up to the fifth generation have each order mailed. */
  mailUrl: 'api/mails.php',
  /**
   * The realtime service's key for `display.html` and the two oldest sales screens, `login_v1.html` and `xlogin_v2.html`. It
   * needs no one-time password.
   */
  realtimeKeyOld: 'TH-11111111111111111111111111111111',
  /**
   * The ways to pay on sales screens up to the fifth generation, whose services name none for the checkout. Their reports also
   * know 豐付寶, 銀聯雲閃付, Applepay, 電子消費卷, 工銀e支付, 永亨信用卡禮品換購, AMEX and UePay.
   */
  waysToPay: ['現金支付', 'VISA', 'Mastercard', '銀聯信用卡', '支付寶', '微信支付', '澳門通', 'MPay', '中銀智慧付'],
  /** Stores whose catalogue is too long to be fetched after each sale. `xlogin_v2.html` does so all the same. */
  longCatalogueStores: ['1536', '1627'],
  /** Stores whose staff the second generation sends on to a page of their own. */
  otherPages: { '1872': '/index2.php' } as Record<string, string>,
  /** The fourth generation's pages for single stores, such as `{ "1536": "index_coupon.php" }`. The sample shop needs none. */
  otherPages4: {} as Record<string, string>,
}
