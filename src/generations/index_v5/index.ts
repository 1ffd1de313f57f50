import { openSecondScreen } from '../../display/second-screen.ts'
import { start } from '../../pos.ts'
import { classic } from '../classic/index.ts'
import { controls, laterThanFifth } from '../classic/later.ts'
import { unreadBeforeSixth, written } from '../classic/requests.ts'
import { fourth, requests } from '../fourth/index.ts'

/** The fifth generation: the fourth with a choice of how the catalogue is shown, and when it is loaded again. */
start({
  ...fourth,
  service: { ...fourth.service, request: requests({ upload_tmp: unreadBeforeSixth.upload_tmp }, written) },
  without: controls(laterThanFifth),
  operations: {
    ...fourth.operations,
    note_stock: classic.operations.note_stock,
    cleancart: classic.operations.cleancart,
    show_buyer: classic.operations.show_buyer,
    agree_to_recharge: classic.operations.agree_to_recharge,
    order_requests: classic.operations.order_requests,
    // The current screen doesn't do this on computers.
    show_display_on_second_screen: openSecondScreen,
  },
})
