import { settings } from '../../installation.ts'
import { start } from '../../pos.ts'
import { fourth, requests } from '../fourth/index.ts'
import { leaveForOwnPage } from '../own-page.ts'
import { answer_on_device, noteTiers } from './tiers.ts'

/** The fourth generation as it was first: its service prices products as they are added, and never the whole cart. */
start({
  ...fourth,
  service: {
    ...fourth.service,
    request: requests({ order_order_status_pos: 'sale_shop updatepayway' }),
    read(answer, todo, own) {
      if (todo === 'get_wholesale_price') noteTiers(answer, own)
      return fourth.service.read(answer, todo)
    },
  },
  operations: { ...fourth.operations, answer_on_device },
  load: [leaveForOwnPage(settings.otherPages4), ...fourth.load],
})
