import { dialog } from '../lib/page/dialog.ts'
import { html, icon, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { RealtimeError } from '../lib/service/realtime-client.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row } from '../pos.ts'
import { goeasyconnok } from './link-state.ts'
import { callDisplay, ownDisplay, watch_display } from './ownership.ts'

const patience = 5000

/** The display that was called and has yet to answer. */
let called: { number: string; answer: () => void } | undefined

/** Calls the display with this number, and waits for an answer: no display answers to a wrong number. */
async function call(number: string): Promise<boolean> {
  const answered = new Promise<boolean>((done) => {
    called = { number, answer: () => done(true) }
    setTimeout(done, patience, false)
  })
  await Promise.race([callDisplay(store.get('store_name') + number), answered])
  return answered
}

const isNumber = (text: string) => /^\d{5}$/.test(text)

/** Pairs this screen with the display whose number was typed. The old display stays paired until the new one answers. */
export async function pair_display(): Promise<void> {
  const number = el('ipadcode').value
  if (called || !isNumber(number)) return
  put(el('cloud_btn'), html`${icon('screen')}<span class="num">${number}</span>`)
  pos.mark_link('warning_badge')
  dialog.showIndicator()
  let found = false
  try {
    found = await call(number)
  } catch (error) {
    // 408: the realtime service can't be reached. Staff get the message below, as for a display that is off.
    if (!(error instanceof RealtimeError) || error.code !== 408) return pos.goeasyconnfail(error as RealtimeError)
  } finally {
    called = undefined
    dialog.hideIndicator()
  }
  if (found) {
    const display = store.get('store_name') + number
    // The display that was paired before would go on showing this sale.
    if (store.get('myipad') !== display) pos.leave_display()
    store.set('myipad', display)
    ownDisplay(true)
    watch_display()
    modal.close('m_cloud')
  }
  goeasyconnok()
  if (found) return pos.mirror_cart(true)
  dialog.alert(
    t(
      `沒有顯示設備回應編號 ${number}。請核對設備上的編號，並檢查兩邊的網絡，然後再試。`,
      `No display answered to the number ${number}. Check the number on the display and the network on both sides, and try again.`,
    ),
  )
}

/** A display was called, had no link for a while, or asks whether this till is there: without an answer it empties itself. */
export function on_display_ready(number: string): void {
  if (called?.number === number) called.answer()
  else if (store.get('myipad') === store.get('store_name') + number) {
    ownDisplay()
    pos.mirror_cart(true)
  }
}

function connect(): unknown {
  if (isNumber(el('ipadcode').value)) return pair_display()
  return toast.warning(t('請輸入裝置的 5 位數字', 'Please enter the 5-digit number of your device'), 3000)
}

export const pairingRows: Row[] = [
  ['click', '#cloud_btn', op.show_display_on_second_screen],
  ['click', '#connect_ipad', connect],
  ['change', '#ipadcode', pair_display],
  ['Enter', '#ipadcode, #ipadcodes', connect],
]
