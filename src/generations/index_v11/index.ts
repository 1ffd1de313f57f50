import { index_v10 } from '../../index_v10.ts'
import { put } from '../../lib/page/html.ts'
import { el } from '../../lib/page/page.ts'
import { both } from '../../lib/page/texts.ts'
import { pos, start } from '../../pos.ts'
import { place } from '../place.ts'
import { storedPlatform } from '../stored-platform.ts'

const { operations } = index_v10
const nothing = async () => {}

/** In the app on Android this screen can't print, and names the screen that can. */
const onIOS = (operation: () => Promise<void>) => async (): Promise<void> => {
  if (pos.getplatform() === 'iOS') return operation()
  const [zh, en] = [
    '此畫面在這設備上不能打印，請用現行的銷售畫面。',
    'This screen cannot print here. The current one can.',
  ]
  put(el('mpopstatus'), both(zh, en))
}

/** The screen before the current one: in the app it prints only on iOS, on a Star printer. */
start({
  ...index_v10,
  ...place,
  without: '#sunmi_area',
  operations: {
    ...operations,
    getplatform: storedPlatform,
    index_v10_dom_ready_star: onIOS(operations.index_v10_dom_ready_star),
    on_mpop_click: onIOS(operations.on_mpop_click),
    sunmi_dom_ready: nothing,
  },
})
