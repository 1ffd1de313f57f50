/*
 * Turns a return code from the terminal into two lines for staff: a headline, then the code with
 * its detail. A code is looked up by its exact text first, then as a number in the ranges, and
 * ends at a general refusal if neither has it. The Chinese and English texts travel together until
 * t gets both at the end. Apart from the wording, isUnsure singles out the one code after which a
 * charge may or may not have happened.
 */
import { t } from '../lib/page/texts.ts'

/** A headline, and the text behind the error code: what it means or what to do. */
type Texts = readonly [zh: string, zhDetail: string, en: string, enDetail: string]

/**
 * Shared by 7108 and 7109. The codes 7110 to 7112 get the text of their range instead.
 */
const noUnionPay: Texts = [
  '未安裝銀聯 APP ！',
  '本機不含有銀聯支付 APP，請聯繫澳門通',
  'The UnionPay app is missing',
  'This terminal has no UnionPay app. Call Macau Pass',
]
/**
 * Shared by four codes that lie outside all ranges: without their entries they would get the
 * general refusal.
 */
const broken: Texts = [
  '澳門通系統錯誤！',
  '澳門通系統錯誤,請聯繫澳門通',
  'The Macau Pass system failed',
  'Call Macau Pass',
]

/** The return codes that have a text of their own. */
const known: Record<string, Texts> = {
  '001': ['通訊資料錯誤!', '通訊數據錯誤，請修正後重試', 'The terminal could not read the request', 'Try again'],
  '101': [
    '無效交易!發卡行不支援的交易!',
    '交易失敗，無效交易',
    'The card’s bank does not allow this',
    'The transaction is not valid',
  ],
  '104': ['交易失敗!', '交易失敗，請重試', 'The transaction failed', 'Try again'],
  '201': ['賬戶內餘額不足', '餘額不足，請充值', 'Not enough money on it', 'Recharge it first'],
  '203': ['用戶未放置卡!', '請提示重新拍卡', 'No card was held to the terminal', 'Ask the customer to tap it again'],
  '204': [
    '卡號校驗不通過！卡號不一致!',
    '卡號不一致，請使用同一張卡',
    'That was another card',
    'The same card has to be used',
  ],
  '301': ['系統忙碌中！', '系統忙碌中，請稍後再試', 'The terminal is busy', 'Try again in a moment'],
  '305': ['終端需要重新簽到!', '請重新登錄機器', 'The terminal has to be connected again', 'Connect it again'],
  '307': ['澳門通升級完畢!', '請重啟澳門通機', 'The terminal has been updated', 'Restart it'],
  '401': [
    '澳門通結算上送成功，銀聯結算上送失敗',
    '未能成功結算銀聯交易，請稍後重試，或憑小票結算',
    'Macau Pass is settled, UnionPay is not',
    'Try again later, or settle by the slips',
  ],
  '404': ['交易數量超限', '請先結算', 'Too many transactions', 'Settle first'],
  '500': ['終端掃碼失敗', '終端掃碼失敗,請重試', 'The code could not be read', 'Scan it again'],
  '501': [
    '交易超時，網絡中斷或後台異常',
    '未收到後台的應答',
    'The payment timed out',
    'The terminal got no answer from its service',
  ],
  '521': ['不存在可退款的交易！', '不存在可退款的交易', 'There is no such payment to refund', 'Check its number'],
  '608': ['券已核銷！', '券碼已核銷', 'The coupon was used before', 'It can be used once only'],
  '700': ['此商戶不支援快捷支付！', '此商戶不支援快捷支付', 'This shop takes no quick pay', 'Pay in another way'],
  '711': ['通訊連接失敗！', '通訊連接失敗', 'The terminal has no connection', 'Check its network'],
  '1166': broken,
  '1388': broken,
  '1499': broken,
  '1699': broken,
  '2104': ['券碼不存在！', '無效券碼', 'There is no such coupon', 'Check its number'],
  '7108': noUnionPay,
  '7109': noUnionPay,
  '7113': [
    '銀行卡交易失敗！',
    'xxx：銀行卡交易失敗描述（xxx 為 LUSO App 返回的錯誤碼）',
    'The bank card failed',
    'The terminal shows the bank’s own code',
  ],
  '8101': [
    '未安裝八達通 APP！',
    '本機不含有八達通支付APP，請聯繫澳門通',
    'The Octopus app is missing',
    'This terminal has no Octopus app. Call Macau Pass',
  ],
  '8102': ['用戶取消！', '用戶取消', 'The customer cancelled', 'Ask how they want to pay'],
}

/**
 * The Chinese detail comes first and the English one second; failed puts each behind the headline
 * in its language.
 */
const look = ['請查看終端機顯示的原因，然後重試', 'See the reason on the terminal, then try again'] as const
const failed = (zh: string, en: string): Texts => [zh, look[0], en, look[1]]

/** The texts for all other codes, by range. The terminal itself shows more. */
const ranges: readonly (readonly [from: number, to: number, texts: Texts])[] = [
  [1, 3, failed('通訊錯誤！', 'Connection to the terminal failed')],
  [101, 113, failed('交易失敗！', 'The transaction failed')],
  [201, 204, failed('卡片錯誤！', 'The card could not be used')],
  [301, 309, failed('終端系統錯誤！', 'The terminal cannot do this now')],
  [401, 404, failed('結算失敗！', 'The settlement failed')],
  [500, 615, failed('掃碼支付失敗！', 'The payment code failed')],
  [700, 707, failed('快捷支付失敗！', 'The quick or bank payment failed')],
  [711, 716, failed('後台連接失敗！', 'The terminal cannot reach its service')],
  [2104, 2115, failed('優惠券核銷失敗！', 'The coupon could not be used')],
  [7108, 7113, failed('銀聯或銀行卡交易失敗！', 'The UnionPay or bank card failed')],
  [8101, 8111, failed('八達通交易失敗！', 'The Octopus card failed')],
]

/**
 * Also the answer for a missing code and for one that isn't a number: NaN fails both comparisons
 * with a range.
 */
const other = failed('終端機拒絕了這項操作！', 'The terminal refused this')

/**
 * Gives "The transaction failed", a line break and "105 See the reason on the terminal, then try
 * again" for 105 in English: it has no entry in known, but lies in 101 to 113.
 */
export function errorLines(code = ''): string {
  const number = Number(code)
  // Both ends of a range belong to it, and no two ranges overlap, so their order doesn't matter.
  // Leading zeros vanish here: "002" becomes 2 and falls in 1 to 3.
  const range = ranges.find(([from, to]) => code && number >= from && number <= to)
  // The exact text has to win, since most known codes also lie in a range. The key includes its
  // zeros: "001" has its own text, while "1" gets that of the range.
  const [zh, zhDetail, en, enDetail] = known[code] ?? range?.[2] ?? other
  // These two read "203: Ask the customer to tap it again", the others "104 Try again".
  const mark = ['203', '204'].includes(code) ? ': ' : ' '
  return t(`${zh}\n${code}${mark}${zhDetail}`, `${en}\n${code}${mark}${enDetail}`)
}

/** With this code, the terminal itself doesn't know whether a wallet was charged. */
export const isUnsure = (code?: string): boolean => code === '501'
