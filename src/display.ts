import { besideTill } from './customer/beside-till.ts'
import { draw_older_page, speak_older } from './customer/older.ts'
import { start } from './pos.ts'
import { settings } from './settings.ts'

start({
  ...besideTill,
  service: { address: () => settings.api_url_old },
  // The link is told how to speak before it begins.
  load: [speak_older, ...besideTill.load],
  without: '#logout_btn',
  ready: [draw_older_page, ...besideTill.ready],
})
