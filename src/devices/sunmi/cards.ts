import { Silence, within } from '../../lib/wait.ts'
import type { Row } from '../../pos.ts'
import { appPlugin } from '../bridge.ts'
import { log } from './log.ts'

export const cardReader = () => appPlugin('SunmiNfc') ?? appPlugin('Nfc')

/** Tries the card reader: what it reads goes to the log. */
async function readCard(): Promise<void> {
  log('準備呼叫 discoverNfcCard()，請把卡貼近 NFC 區…')
  try {
    const card = await within(10_000, cardReader()!.discoverNfcCard!(), 'NFC 10 秒內冇回應')
    log('discoverNfcCard() 有回應：', card)
    log('✅ 掃到 NFC 卡：')
    for (const id of ['decId', 'hexId', 'reversedDecId', 'reversedHexId'] as const) log(`  ${id}: ${card[id] ?? ''}`)
  } catch (error) {
    log(error instanceof Silence ? '⌛ NFC 掃描超時：' : '❌ NFC 錯誤：', error)
  }
}

export const cardRows: Row[] = [['click', '#btnNfc', readCard]]
