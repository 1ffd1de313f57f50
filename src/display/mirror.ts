import { afterFrame } from '../lib/page/page.ts'
import { realtime } from '../lib/service/realtime.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pause } from '../lib/wait.ts'
import { isOffline } from '../offline/is-offline.ts'
import { pos } from '../pos.ts'
import { sale } from '../sale/sale.ts'
import { currentView, kept, update } from './customer-view.ts'
import { readMessage } from './messages.ts'

/** Messages are short. What changes more than a few lines is fetched. */
const longest = 8000

/** Another page sells now, and shows its own sale. */
let isLeft = false
export function leave_mirror(): void {
  isLeft = true
}

const totalsToShow = () => (isLeft || isOffline() ? undefined : sale.totals)

/** What the display was told ahead, and the lines that it had by then. */
let ahead = ''
let told = new Set<string>()

/**
 * Tells the display what has changed before the service has all of it, so that the customer sees a product at once.
 * A display that doesn't know this message, or lacks one of the lines, fetches the cart a moment later.
 */
function tellAhead(): void {
  const totals = totalsToShow()
  if (!totals || !store.has('myipad') || !realtime.started) return
  const { name, lines, sums } = currentView(totals)
  if (name === ahead) return
  ahead = name
  const fresh = lines.filter(({ code }) => !told.has(code))
  const carthtml = fresh.map(({ markup }) => markup).join('')
  const codes = lines.map(({ code }) => code)
  told = new Set(codes)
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

let telling: Promise<void> | undefined
let missed = false
let changed = false
let sending = false
let sent = ''
const retry = 2000

/** The cashier's own screen comes first. Without a display nobody looks, and the sale as it settles is enough. */
async function settled(): Promise<void> {
  do {
    changed = false
    await telling
    await pause(store.has('myipad') ? 20 : 1000)
  } while (changed && !store.has('myipad'))
  changed = false
}

/**
 * Shows the customer the sale as it is. One view is under way at a time, so that none overtakes a newer one; what
 * changes meanwhile is in the next. `again`: the display may have missed the last.
 */
export async function mirror_cart(again = false): Promise<void> {
  changed = true
  if (again) {
    missed = true
    // To fetch the cart it would have to wait until the service has it.
    ahead = ''
    told.clear()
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
      await settled()
      await send()
    }
  } finally {
    sending = false
  }
}

/** Leaves the cart with the service for the customer display, and tells a paired one to fetch it. */
async function send(): Promise<void> {
  const totals = totalsToShow()
  if (!totals) return
  const view = currentView(totals)
  const isKept = view.name === sent
  // Most answers only confirm what was shown already.
  if (isKept && !missed) return
  sent = view.name
  missed = false
  const fields = kept(view)
  const { ok, lost } = isKept ? { ok: true } : await service.post('pos_cart', fields, { quiet: true })
  if (!ok) sent = ''
  // Else the name and the total of whoever has paid would stand there until the next customer's first product.
  if (lost && fields.connentcode) setTimeout(mirror_cart, retry)
  else if (ok && fields.connentcode) {
    const now = totalsToShow()
    if (now) pos.publish_to_display({ ...update(now), view: view.name })
  }
}

/** Tells the customer display that nobody is served here any more: an update without anything in it. */
export function leave_display(): void {
  sent = ''
  ahead = ''
  pos.publish_to_display({ type: 'cartupdate', ...readMessage('{"type":"cartupdate"}') })
  pos.ipadcleanmsg()
}
