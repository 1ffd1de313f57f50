import { atRest } from '../lib/one-at-a-time.ts'
import { coverRest } from '../lib/page/covers.ts'
import { coverPage, dialog } from '../lib/page/dialog.ts'
import { html } from '../lib/page/html.ts'
import { openAgain } from '../lib/page/kept-pages.ts'
import { page } from '../lib/page/leaving.ts'
import { all } from '../lib/page/page.ts'
import { typed } from '../lib/page/presses.ts'
import { both } from '../lib/page/texts.ts'
import { screen } from '../lib/store/store.ts'
import { pause } from '../lib/wait.ts'
import { pos } from '../pos.ts'
import { writeCart } from '../sale/cart.ts'
import { saleWork } from '../sale/sale-work.ts'

/** Finishes what this tab has begun, such as an order on its way, and stores how the sale stands. */
async function finish(): Promise<void> {
  await saleWork.answered()
  await atRest()
  await pos.leave_terminal()
  writeCart()
  pos.list_offline_orders()
  page.storesNothing = true
  // The browser tells the other tabs a moment later what was stored.
  await pause(100)
}

async function handOver(): Promise<void> {
  if (page.isTakenOver) return
  page.isTakenOver = true
  // An order would wait for the answer to an open question.
  for (const cancel of all('.modal-overlay .btn-cancel, #vcodeModal [data-close]')) cancel.click()
  pos.leave_mirror()
  // Clear the customer display, since the page that takes over may be the parcel lockers', which doesn't use it.
  pos.leave_display()
  const finished = finish()
  const box = coverPage(
    both('銷售畫面已在另一個分頁打開。', 'The sales screen was opened in another tab.'),
    html`<button class="primary" id="sell_here">${both('在此繼續', 'Continue here')}</button>`,
  )
  box.querySelector('button')!.onclick = async () => {
    box.remove()
    dialog.showPreloader()
    await finished
    openAgain()
  }
  ;(document.activeElement as HTMLElement | null)?.blur()
  // Codes that are scanned here must do nothing.
  Object.assign(typed, { code: () => {}, text: undefined })
  await finished
}

/** While another tab still holds the lock, says so. That tab may hang, so staff can take the lock from it. */
function tellToWait(lock: string): () => void {
  let box: HTMLElement | undefined
  let isWaiting = true
  const tell = async () => {
    // On a slow device, even a free lock may take half a second.
    const { pending = [] } = await navigator.locks.query()
    if (!isWaiting || !pending.some(({ name }) => name === lock)) return
    box = coverPage(
      both('另一個分頁仍在完成工作，請稍候。', 'Another tab is still finishing its work. Please wait.'),
      html`<button id="stop_waiting">${both('不再等候', 'Do not wait')}</button>`,
    )
    box.querySelector('button')!.onclick = () => navigator.locks.request(lock, { steal: true }, () => {})
  }
  const timer = setTimeout(tell, 500)
  return () => {
    isWaiting = false
    clearTimeout(timer)
    box?.remove()
    coverRest()
  }
}

/**
 * WebKit keeps a page that staff leave, in case they come back, and up to iPadOS 17 it keeps the lock, too. This resolves once they
 * leave. If they come back, the page is loaded anew: another one may have sold since.
 */
function putAside(): Promise<void> {
  window.addEventListener('pageshow', ({ persisted }) => {
    if (!persisted) return
    Object.assign(page, { isTakenOver: true, storesNothing: true })
    openAgain()
  })
  return new Promise((leave) => window.addEventListener('pagehide', ({ persisted }) => persisted && leave()))
}

function takeOver(): Promise<void> {
  // An app that shows the pages from its own files has no locks, but no tabs either.
  if (!navigator.locks) return Promise.resolve()
  const lock = `${screen.mark}sales screen`
  const tabs = new BroadcastChannel(lock)
  const waiting = new AbortController()
  const isAsked = new Promise<void>((asked) => {
    tabs.onmessage = () => {
      waiting.abort()
      asked()
    }
  })
  tabs.postMessage('')
  const uncover = tellToWait(lock)
  const isLeft = putAside()
  return new Promise((begin) => {
    const sell = async () => {
      uncover()
      begin()
      await Promise.race([isLeft, isAsked.then(handOver)])
    }
    navigator.locks.request(lock, { signal: waiting.signal }, sell).catch((error) => {
      uncover()
      if (error.name !== 'AbortError') return begin()
      // Another tab sells now: it was opened while this tab waited, or staff took the lock from this tab.
      page.storesNothing = true
      // Once staff sign out, this tab goes to the login page, even if it never began to sell.
      pos.guard_page()
      return handOver()
    })
  })
}

let taken: Promise<void> | undefined

/**
 * All tabs of a browser share the stored sale, but each page has its own payment under way. So only the tab that was
 * opened last sells: it holds a lock, and reads the sale once the tab before it has finished and let go. The browser takes
 * the lock from a tab that is closed. The page of the parcel lockers takes it before it ends the login.
 */
export function sell_in_one_tab(): Promise<void> {
  taken ??= takeOver()
  return taken
}
