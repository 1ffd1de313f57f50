import { besideTill } from './customer/beside-till.ts'
import { drawOlderPage, speakOlder } from './customer/older.ts'
import { settings } from './installation.ts'
import { start } from './pos.ts'

start({
  ...besideTill,
  service: { address: () => settings.api_url_old },
  // `speakOlder` comes first: the display connects with the key that it sets.
  load: [speakOlder, ...besideTill.load],
  without: '#logout_btn',
  ready: [drawOlderPage, ...besideTill.ready],
})
