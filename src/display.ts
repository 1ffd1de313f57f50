import { besideTill } from './customer/beside-till.ts'
import { drawOlderPage, speakOlder } from './customer/older.ts'
import { settings } from './installation.ts'
import { start } from './pos.ts'

start({
  ...besideTill,
  service: { address: () => settings.api_url_old },
  // The link is told how to speak before it begins.
  load: [speakOlder, ...besideTill.load],
  without: '#logout_btn',
  ready: [drawOlderPage, ...besideTill.ready],
})
