import type * as backoffice from './backoffice/index.ts'
import type * as catalogue from './catalogue/index.ts'
import type * as checkout from './checkout/index.ts'
import type * as devices from './devices/index.ts'
import type * as display from './display/index.ts'
import { page } from './lib/page.ts'
import { service } from './lib/service.ts'
import type * as offline from './offline/index.ts'
import type * as orders from './orders/index.ts'
import type * as shell from './shell/index.ts'
import type * as terminal from './terminal/index.ts'

export type Operations = typeof shell &
  typeof catalogue &
  typeof checkout &
  typeof devices &
  typeof orders &
  typeof backoffice &
  typeof offline &
  typeof terminal &
  typeof display

/** The sales screen that this page runs. Features reach one another through it, so that a generation can replace any operation. */
export const pos = {} as Operations

type Named = {
  [Name in keyof Operations]: Operations[Name] extends (...args: never[]) => unknown ? Name : never
}[keyof Operations]

/** What an event does: an operation by its name, looked up when the event happens, or a line of its own. */
export type Action = Named | ((target: HTMLInputElement, event: Event) => unknown)

/** Events (one or more, with blanks between), the elements they happen on, and what they do. */
export type Row = readonly [events: string, selector: string, action: Action]

/** A step of the start-up: an operation by its name, or one that only this screen has. One that fails never stops those after it. */
export type Step = Named | (() => unknown)

export interface Screen {
  operations: Operations
  handlers: readonly Row[]
  /** While the page's scripts run; the page is there, but nothing on it is restored. */
  load: readonly Step[]
  /** When the page is ready. */
  ready: readonly Step[]
  /** In the app, when its plug-ins answer: before or after the page is ready. */
  deviceReady: readonly Step[]
}

/** What fails is told to the console and stops nothing else. */
async function attempt(action: Action, ...args: unknown[]): Promise<void> {
  try {
    const does = (typeof action === 'string' ? pos[action] : action) as (...args: unknown[]) => unknown
    await does(...args)
  } catch (error) {
    console.error(typeof action === 'string' ? `${action} failed` : 'A handler failed', error)
  }
}

export function run(steps: readonly Action[]): void {
  for (const step of steps) if (!page.leaving) attempt(step)
}

/** The plain id or class that a selector names, to find its rows without trying them all. */
const plain = (selector: string) => (/^[#.][\w-]+$/.test(selector) ? selector : '*')

/**
 * One listener for each event, whatever the page holds then or later. The rows of the touched element run first,
 * then those of the elements around it; on one element they run in their order.
 */
export function listen(handlers: readonly Row[]): void {
  const byEvent = new Map<string, Map<string, { order: number; selector: string; action: Action }[]>>()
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
  document.addEventListener('keydown', ({ keyCode }) => (takenByInputMethod = keyCode === 229), true)
  for (const [type, rows] of byEvent) {
    document.addEventListener(type, (event) => {
      for (const element of event.composedPath()) {
        if (!(element instanceof HTMLElement)) continue
        const found = new Map<number, Action>()
        for (const key of [`#${element.id}`, ...[...element.classList].map((name) => `.${name}`), '*']) {
          for (const { order, selector, action } of rows.get(key) ?? []) {
            if (key !== '*' || element.matches(selector)) found.set(order, action)
          }
        }
        for (const order of [...found.keys()].sort((a, b) => a - b)) attempt(found.get(order)!, element, event)
        if (event.cancelBubble) return
      }
    })
  }
}

/** Runs a sales screen on this page. */
export function start(screen: Screen): void {
  Object.assign(pos, screen.operations)
  service.replaced = () => pos.replaced_login()
  listen(screen.handlers)
  document.addEventListener('deviceready', () => run(screen.deviceReady))
  run(screen.load)
  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', () => run(screen.ready))
  else run(screen.ready)
}

/** An input method for Chinese takes some keys for itself. Its Enter ends a word, not the entry. */
let takenByInputMethod = false

/** For rows that act on the Enter key alone, once it is released. */
export const isEnter = (event: Event): boolean => (event as KeyboardEvent).key === 'Enter' && !takenByInputMethod
