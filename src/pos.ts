import { enterApp } from './devices/bridge.ts'
import { watchTyping } from './input/typing.ts'
import { watchKeys } from './lib/page/keys.ts'
import { page, pages } from './lib/page/leaving.ts'
import { removeControls } from './lib/page/page.ts'
import { watchPresses } from './lib/page/presses.ts'
import { t } from './lib/page/texts.ts'
import { toast } from './lib/page/toast.ts'
import { service } from './lib/service/service.ts'
import { screen as kept, StoreFull } from './lib/store/store.ts'
import type { operations } from './operations.ts'
import type { withoutSale } from './staff-page.ts'

export type Operations = typeof operations

/** The sales screen that this page runs. Features reach one another through it, so an older screen can replace any operation. */
export const pos = {} as Operations

/**
 * Operations for lists of handlers and steps, which are built while `pos` is still empty: `op.show_cart` looks up
 * `pos.show_cart` only when it is called, and has its name in the log.
 */
export const op = new Proxy({} as Operations, {
  get(_, name: keyof Operations) {
    const late = (...args: never[]) => (pos[name] as (...args: never[]) => unknown)(...args)
    return Object.defineProperty(late, 'name', { value: name })
  },
})

/**
 * Events (one or more, with blanks between), the elements they happen on, and what they do. `press` is a key that a person
 * has pressed, not a barcode reader, and `Enter` is the same for the Enter key alone.
 */
export type Row = readonly [
  events: string,
  selector: string,
  action: (target: HTMLInputElement, event: Event) => unknown,
]

/** A step of the start. If one fails, the others run all the same. */
export type Step = () => unknown

export interface Screen {
  /** A page that sells nothing may lack all but those of `withoutSale`. */
  operations: typeof withoutSale & Partial<Operations>
  /** The beginning of every key that this screen stores, so that a device can be used with two generations of the screen. */
  mark?: string
  /** This screen's own pages, by their file names, such as an older login. */
  pages?: Partial<typeof pages>
  /** Its own rules for where commands go, and how they are written and read. */
  service?: Partial<Pick<typeof service, 'address' | 'request' | 'read'>>
  /** A selector for the controls that this screen lacks. */
  without?: string
  /** What it waits for before it reads anything that is stored. */
  before?: () => Promise<void>
  handlers: readonly Row[]
  /** Once the markup is there, but before anything of the last sale is restored. */
  load: readonly Step[]
  ready: readonly Step[]
  /** In the app, when its plug-ins answer: before or after the page is ready. */
  deviceReady: readonly Step[]
}

const unfinished = () =>
  t('剛才的操作未能完成，請檢查畫面後再試一次。', 'That could not be finished. Please check the screen and try again.')
const full = () =>
  t(
    '此裝置的儲存空間已滿，剛才的更改未能保存。請刪除不需要的暫存訂單，或上傳離線訂單後再試。',
    'This device has no room left, and the last change was not kept. Delete held orders that nobody needs, or upload the offline orders, and try again.',
  )

/** Does something that may fail without stopping what comes after it. Staff get a notice, and the log gets the error. */
export async function attempt(what: string, action: () => unknown): Promise<void> {
  try {
    await action()
  } catch (error) {
    console.error(`${what} failed`, error)
    toast.error(error instanceof StoreFull ? full() : unfinished(), 5000)
  }
}

export function run(steps: readonly Step[]): void {
  for (const step of steps) if (!page.leaving) attempt(step.name || 'A step', step)
}

/** Selectors that are only an id or a class are found by that name. Others are tried one by one. */
const plain = (selector: string) => (/^[#.][\w-]+$/.test(selector) ? selector : '*')

/**
 * One listener for each event, whatever the page holds then or later. The rows of the touched element run first,
 * then those of the elements around it; on one element they run in their order.
 */
export function listen(handlers: readonly Row[]): void {
  const byEvent = new Map<string, Map<string, { order: number; selector: string; action: Row[2] }[]>>()
  handlers.forEach(([events, selectors, action], order) => {
    for (const event of events.split(' ')) {
      const rows = byEvent.get(event) ?? new Map()
      byEvent.set(event, rows)
      for (const selector of selectors.split(/,\s*(?![^(]*\))/)) {
        const key = plain(selector)
        rows.set(key, [...(rows.get(key) ?? []), { order, selector, action }])
      }
    }
  })
  watchPresses()
  watchKeys()
  watchTyping()
  for (const [type, rows] of byEvent) {
    document.addEventListener(type === 'Enter' ? 'press' : type, (event) => {
      if (type === 'Enter' && (event as KeyboardEvent).key !== 'Enter') return
      for (const element of event.composedPath()) {
        if (!(element instanceof HTMLElement)) continue
        const found = new Map<number, { selector: string; action: Row[2] }>()
        for (const key of [`#${element.id}`, ...[...element.classList].map((name) => `.${name}`), '*']) {
          for (const { order, selector, action } of rows.get(key) ?? []) {
            if (key !== '*' || element.matches(selector)) found.set(order, { selector, action })
          }
        }
        for (const [, { selector, action }] of [...found].sort(([a], [b]) => a - b))
          attempt(`${type} on ${selector}`, () => action(element as HTMLInputElement, event))
        if (event.cancelBubble) return
      }
    })
  }
}

declare global {
  /** Whether the page's head has heard that the app's plug-ins can be called. */
  var appIsReady: boolean | undefined
}

export async function start(screen: Screen): Promise<void> {
  await enterApp()
  kept.mark = screen.mark ?? ''
  Object.assign(pages, screen.pages)
  Object.assign(service, screen.service)
  Object.assign(pos, screen.operations)
  if (screen.without) removeControls(screen.without)
  service.replaced = () => pos.replaced_login()
  if (screen.before) await screen.before()
  listen(screen.handlers)
  run(screen.load)
  const useDevice = () => run(screen.deviceReady)
  if (globalThis.appIsReady) useDevice()
  else document.addEventListener('deviceready', useDevice)
  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', () => run(screen.ready))
  else run(screen.ready)
}
