import { afterFrame } from '../lib/page/page.ts'
import { isOffline } from '../lib/service/is-offline.ts'
import { realtime } from '../lib/service/realtime.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pause } from '../lib/wait.ts'
import { pos } from '../pos.ts'
import { sale } from '../sale/sale.ts'
import { currentView, forService, update } from './customer-view.ts'
import { readMessage } from './messages.ts'

/** The longest markup that fits a message. After a larger change, the display fetches the cart from the service. */
const longest = 8000

/** Another tab has taken over from this one, which no longer shows its sale on the customer display. */
let isReplaced = false
export function leave_mirror(): void {
  isReplaced = true
}

const totalsToShow = () => (isReplaced || isOffline() ? undefined : sale.totals)

/** The last view that the display was told of before the service had it, and the codes of the lines in it. */
let toldAhead = ''
let toldLines = new Set<string>()

/**
 * Sends the display each change before the service has it, so that the customer sees a product at once.
 * A display that doesn't know this message, or lacks one of the lines, fetches the cart a moment later.
 */
function tellAhead(): void {
  const totals = totalsToShow()
  if (!totals || !store.has('myipad') || !realtime.started) return
  const { name, lines, sums } = currentView(totals)
  if (name === toldAhead) return
  toldAhead = name
  const fresh = lines.filter(({ code }) => !toldLines.has(code))
  const carthtml = fresh.map(({ markup }) => markup).join('')
  const codes = lines.map(({ code }) => code)
  toldLines = new Set(codes)
  if (carthtml.length > longest) return
  const message = {
    ...update(totals),
    type: 'cartlines',
    view: name,
    channelcode: store.get('mygoeasy'),
    lines: codes.join(' '),
    carthtml,
    price_option_area: sums,
  }
  realtime.publish(store.get('myipad'), JSON.stringify(message)).catch(console.info)
}

/** Set while `tellAhead` waits for the next frame. */
let telling: Promise<void> | undefined
/** The display may have missed the last view, so that it has to be told again. */
let missed = false
/** The sale has changed since the last view was made. */
let changed = false
let sending = false
/** The last view that the service was sent. */
let sent = ''
const retry = 2000

/**
 * Waits until the cashier's own screen is drawn. Without a paired display there is no hurry: then it waits until the sale
 * has stayed the same for a second, which spares the service most views.
 */
async function untilDrawn(): Promise<void> {
  do {
    changed = false
    await telling
    await pause(store.has('myipad') ? 20 : 1000)
  } while (changed && !store.has('myipad'))
  changed = false
}

/**
 * Shows the customer the sale as it is now. One view is sent at a time, so that an older one can't arrive last; what
 * changes meanwhile is in the next view. `again`: the display may have missed the last one, and is told of it again.
 */
export async function mirror_cart(again = false): Promise<void> {
  changed = true
  if (again) {
    missed = true
    // Send all lines: to fetch them, the display would have to wait until the service has them.
    toldAhead = ''
    toldLines.clear()
  }
  if (store.has('myipad')) {
    telling ??= afterFrame().then(() => {
      telling = undefined
      tellAhead()
    })
  }
  if (sending) return
  sending = true
  try {
    while (changed) {
      await untilDrawn()
      await send()
    }
  } finally {
    sending = false
  }
}

/** Stores the cart at the service for the customer display, and tells a paired one to fetch it. */
async function send(): Promise<void> {
  const totals = totalsToShow()
  if (!totals) return
  const view = currentView(totals)
  const isKept = view.name === sent
  // Mostly the service's answer to a tap only confirms the cart, and there is nothing new to show.
  if (isKept && !missed) return
  sent = view.name
  missed = false
  const fields = forService(view)
  const { ok, lost } = isKept ? { ok: true } : await service.post('pos_cart', fields, { quiet: true })
  if (!ok) sent = ''
  // Without an answer, send the cart again: a finished sale could stay on the display until the next customer's first product.
  if (lost && fields.connentcode) setTimeout(mirror_cart, retry)
  else if (ok && fields.connentcode) {
    const now = totalsToShow()
    if (now) pos.publish_to_display({ ...update(now), view: view.name })
  }
}

/** Empties the customer display, which this till no longer keeps up to date. */
export function leave_display(): void {
  sent = ''
  toldAhead = ''
  pos.publish_to_display({ type: 'cartupdate', ...readMessage('{"type":"cartupdate"}') })
  pos.ipadcleanmsg()
}
