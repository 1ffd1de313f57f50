/*
 * Starts a sales screen made of the `classic` one, with its own requests, reading of answers,
 * hidden controls and some operations. The load steps that set `chosen` and `giving` and hold
 * older lines are placed ahead of those of `classic`.
 */
import { openSecondScreen } from '../../display/second-screen.ts'
import { index_v10 } from '../../index_v10.ts'
import { start } from '../../pos.ts'
import { chosen } from '../../products/tile.ts'
import { giving } from '../../sale/points.ts'
import { classic } from '../classic/index.ts'
import { controls, laterThanSixth } from '../classic/later.ts'
import { holdOlderLines, ofSixth, readPoints, shortLines } from '../classic/lines.ts'
import { requestWithout, unreadBeforeSeventh, written } from '../classic/requests.ts'
import { publish_to_display } from '../display-words.ts'

/** The sixth generation, the first that knew options and took goods back. It sells packages like other products. */
start({
  ...classic,
  service: {
    ...classic.service,
    request: requestWithout(unreadBeforeSeventh, { ...written, ...shortLines(ofSixth) }),
    // `readPoints` has to change the answer in place, as its result isn't used. The same object
    // then goes on to the classic reading.
    read(answer, todo) {
      if (todo === 'getshoporder') readPoints(answer)
      return classic.service.read(answer)
    },
  },
  without: controls(laterThanSixth),
  operations: {
    ...classic.operations,
    publish_to_display,
    // The current screen doesn't do this on computers.
    show_display_on_second_screen: openSecondScreen,
    // Whatever the caller passes is dropped: the current operation gets this one entry.
    show_keywords: () => index_v10.operations.show_keywords([['setsitem', '超級選項', 'Options']]),
  },
  load: [
    () => Object.assign(chosen, { parts: false }),
    () => Object.assign(giving, { exact: true }),
    holdOlderLines,
    ...classic.load,
  ],
})
