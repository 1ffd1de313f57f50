/*
 * Gives staff three buttons for the second screen, each calling one method of the app's plug-in.
 * Steps and answers go to the device log. Showing and closing also raise a toast on failure, while
 * the list of displays is told in the log alone.
 */
import { t } from '../../lib/page/texts.ts'
import { toast } from '../../lib/page/toast.ts'
import type { Row } from '../../pos.ts'
import { appPlugin, type SecondaryScreen } from '../bridge.ts'
import { log } from './log.ts'

const page = 'secondary.html'
/**
 * The cast hides that the plug-in may be missing. The call on it then throws, so it has to stay
 * inside the try of each handler.
 */
const screen = () => appPlugin('SecondaryScreen') as SecondaryScreen

async function listDisplays(): Promise<void> {
  log('🔎 取得 Display 列表中…')
  try {
    const { count, displays = [] } = await screen().listDisplays()
    log(`📺 系統偵測到 displays.length = ${count ?? displays.length}`)
    for (const { index, displayId, name, flags, isValid } of displays) {
      log(` - index=${index}, id=${displayId}, name=${name}, flags=${flags}, isValid=${isValid}`)
    }
  } catch (error) {
    log('❌ listDisplays 錯誤：', error)
  }
}

async function showSecondScreen(): Promise<void> {
  log(`📺 開啟副屏：${page}…`)
  try {
    const { status, message } = (await screen().show({ url: page })) ?? {}
    // An error that the plug-in reports as an answer takes the same way as a rejected call: to the
    // log and the toast.
    if (status === 'error') throw new Error(message)
    if (status === 'no-secondary-display') {
      log('⚠️ 呢部機無副屏（或者 Android 報 no secondary display）')
      toast.warning(t('這部機沒有副屏', 'This device has no second screen'), 3000)
    } else
      log(status === 'shown' ? `✅ 副屏已顯示 ${page}（如果部機真係有副屏）` : `SecondaryScreen.show 回應：${status}`)
  } catch (error) {
    log('❌ 副屏錯誤：', error)
    toast.error(t('副屏未能開啟', 'The second screen did not open'), 3000)
  }
}

async function closeSecondScreen(): Promise<void> {
  try {
    await screen().close()
    log('🛑 副屏已關閉')
  } catch (error) {
    log('❌ 關閉副屏錯誤：', error)
    toast.error(t('副屏未能關閉', 'The second screen did not close'), 3000)
  }
}

export const secondScreenRows: Row[] = [
  ['click', '#btnListDisplays', listDisplays],
  ['click', '#btnShowSecond', showSecondScreen],
  ['click', '#btnHideSecond', closeSecondScreen],
]
