/** What differs from installation to installation. Addresses without a host lie beside the pages. */
export const settings = {
  /** Where the sales screen sends its commands. */
  apiurl: 'api/index10.php',
  /** The addresses of the earlier sales screens. */
  api_url: 'api/index.php',
  api_url2: 'api/index2.php',
  api_url5: 'api/index5.php',
  api_url6: 'api/index6.php',
  api_url7: 'api/index7.php',
  api_url9: 'api/index9.php',
  api_url_old: 'api/get_data.php',
  /** Where the customer display sends its commands. */
  api_url_display: 'api/index7.php',
  /** Where the main site saves a member's phone number. */
  reservedUrl: 'api/reserved.php',
  /** Where the main site mails what the earlier sales screens ask it to. */
  mailUrl: 'api/mails.php',
  /** The sender of the codes that check a phone number, as the phone shows it. */
  smsSender: '63000000',

  /** The pictures that show customers what a member's card looks like. */
  memberCardPicture: 'src/qr-code.gif',
  memberPassPicture: 'src/vip-pass.gif',

  /** Where pictures lie: `items/`, `page/`, `banner/`. */
  path_img: 'img/',
  /** Where the app's own pictures of payment methods lie. */
  path_payment: 'icons/payment/',

  /** The merchant's pages on the main site, where an order can be opened in full. */
  dashboard: 'Dashboard/',

  /** The page library of the print manager, for printers on the shop's computer, and where staff can download the program. */
  print_manager: 'print-manager.js',
  print_manager_download: '',

  /** The host of the main site. Whoever opens a page there is sent to the login page of the production service. */
  mainDomain: '',
  productionLogin: '',

  /** The realtime service that links sales screens and customer displays, and the page library of its own client. */
  realtimeHost: 'ws',
  realtime_client: '',
  realtimeKey: 'TH-00000000000000000000000000000000',
  /** The key of the earlier sales screens and their displays. It needs no one-time password. */
  realtimeKeyOld: 'TH-11111111111111111111111111111111',

  /** Push notifications of the app, on iOS and on Android. */
  pushAppId: '000000000000000000000000',
  pushSenderId: '000000000000',

  /** Stores that may choose the interface language on the screen. */
  languageChoiceStores: ['1536', '2002'],
  /** Stores that may move a coupon to another sale type. */
  couponTypeStores: ['1536'],

  /** Stores whose catalogue is too long for the earlier sales screens to fetch it after each sale. */
  longCatalogueStores: ['1536', '1627'],

  /** Stores whose staff the second generation sends on to a page of their own. */
  otherPages: { '1872': '/index2.php' } as Record<string, string>,

  currency_text: '$',
}
