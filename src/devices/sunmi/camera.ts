import { Silence, within } from '../../lib/wait.ts'
import type { Row } from '../../pos.ts'
import { appPlugin } from '../bridge.ts'
import { log } from './log.ts'

const symbologies =
  'ean_8 ean_13 upc_a upc_e isbn_10 isbn_13 code_128 code_39 code_93 interleaved_2_of_5 codabar databar databar_exp qr_code microqr pdf417 data_matrix aztec hanxin'

const options = {
  play_sound: true,
  play_vibrate: true,
  show_flashlight: true,
  recognize_multiple_codes: false,
  recognize_inverse_codes: true,
  scan_mode: false,
  symbologies: Object.fromEntries(symbologies.split(' ').map((name) => [name, true])),
}

let open = false
let attempt = 0

/** Tries the camera: the code that it reads goes to the log. */
async function scanWithCamera(): Promise<void> {
  if (open) return log('⚠️ 上一次鏡頭掃描仲未完成，請等一等…')
  const camera = appPlugin('SunmiCameraScanner')
  open = true
  const name = `#${++attempt}`
  log(`開始掃描 ${name}（會開相機）…`)
  try {
    const reply = await within(15_000, Promise.resolve(camera?.scan?.(options)), 'Camera 掃描超過 15 秒無回應')
    log(`📦 掃描原始結果（${name}）：`, reply ?? {})
    const [code] = reply?.scans ?? (reply?.value ? [reply] : [])
    if (code) log(`✅ 掃到（${name}）: [${code.type ?? 'UNKNOWN'}] ${code.value}`)
    else log(`😐 今次（${name}）無掃到任何碼（scans 為空）`)
  } catch (error) {
    if (!(error instanceof Silence)) return log(`❌ 掃描錯誤（${name}，scan() 拋出）：`, error)
    log(`⌛ 掃描 ${name} 超時：`, error)
    log('👉 有可能係第一次開 camera / plugin 無正常結束，請再試一次。')
  } finally {
    open = false
  }
}

export const cameraRows: Row[] = [['click', '#btnScanAny', scanWithCamera]]
