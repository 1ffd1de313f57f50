import { hasJustMoved, isOutdated, timeToNotice } from './moved.ts'

/**
 * Keys come from staff and from barcode readers, which type their codes. Staff press one key at a time, and a code never comes
 * as one key. So most keys act only if no other comes just before or after: otherwise a scanned code could place an order.
 * Listen to `press` in place of `keydown`: it comes only for keys that act.
 */

/** A barcode reader sends its next key within this many milliseconds. Staff are seldom that fast. */
const pace = 50
/** This many fast keys surely come from a barcode reader, whose next key may then take `late` milliseconds. */
const shortest = 4
const late = 120
/** A barcode reader may send Enter this many milliseconds after the code. */
const latest = 500

export type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement

/** A key, and the element that it acts on. This isn't always the event's target: the key before may have just moved the focus. */
interface Key {
  event: KeyboardEvent
  on: HTMLElement
  at: number
  /** It was pressed on a row of a list that was being loaded anew. By the time it acts, the row may be another one. */
  isTooEarly?: boolean
}

/** Keys that came quickly one after another. */
interface Run {
  first: Key
  last: number
  keys: number
  /** The text since the last code ended. */
  text: string
  /** The field that the keys went into, and a function that restores its old text. */
  field?: Field | undefined
  giveBack?: (() => void) | undefined
  /** Whether a `change` event of the field is held back: see `holdBack`. */
  changed?: boolean
}

export interface Typed extends Pick<Run, 'text' | 'giveBack'> {
  /** Whether Enter or Tab came after the code, as from most barcode readers. */
  ended: boolean
}

/** What a page does with codes, and with what staff type while no field has the focus. */
export const typed = {
  code: undefined as ((code: Typed) => void) | undefined,
  text: undefined as ((text: string) => void) | undefined,
  /** Called before keys go into a field. Gives a function that restores the old text, in case the keys are a scanned code. */
  note: undefined as ((field: Field) => () => void) | undefined,
}

/** Barcode readers set to another keyboard layout lose the shift key, and with it the signs that JSON in a QR code needs. */
const signs: Record<number, string> = { 219: '{', 221: '}', 222: '"', 186: ':', 59: ':', 58: ':', 188: ',' }

const signOf = ({ key, keyCode }: KeyboardEvent) => signs[keyCode] ?? (key.length === 1 ? key : '')

const buttons = 'button, a[href], summary, [type=button], [type=checkbox], [type=radio]'

const focused = () => (document.activeElement ?? document.body) as HTMLElement

function fieldInUse(): Pick<Run, 'field' | 'giveBack'> {
  const field = focused() as HTMLInputElement
  const isField = field.matches('input, textarea, select') && !field.matches(buttons)
  return isField ? { field, giveBack: typed.note?.(field) } : { field: undefined, giveBack: undefined }
}

function swallow(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

const isAnswer = ({ key }: KeyboardEvent): boolean => key === 'Enter' || key === ' '

const presses = (event: KeyboardEvent, element: EventTarget | null): boolean =>
  isAnswer(event) && (element as Element).matches?.(buttons)

let run: Run | undefined
let timer: ReturnType<typeof setTimeout> | undefined

/** The time of the last code that came without its Enter, which may still follow. */
let unended = Number.NEGATIVE_INFINITY

/**
 * Enter and Space act when they are released, or when the next key is pressed. While they are held, the browser repeats them,
 * and would answer a box that has just opened.
 */
let down: string | undefined
let held: Key | undefined

/** The last key that acted, and the box or dialog in which it did. `isText`: it was a part of a text. */
const acted = { key: '', at: 0, within: null as Element | null, isText: false }

/** Lets a key act. Gives false if it must type nothing after that. */
function press({ event, on, at, isTooEarly }: Key): boolean {
  const endsText = acted.isText && isAnswer(event)
  acted.isText = !!signOf(event) && !isAnswer(event)
  // A box has opened over the button, which must not act now: it could change a cart whose order is being sent.
  if (on.closest('[inert]')) return false
  const { key, code } = event
  // Nobody has read a question that has only just opened, unless they have typed an answer.
  const isUnread = !(on as HTMLInputElement).value && !!on.closest('.modal-overlay') && hasJustMoved(on, at)
  if (isAnswer(event) && (isUnread || isTooEarly)) return false
  const within = on.closest('.modal-overlay, dialog')
  const isAgain = isAnswer(event) && key === acted.key && at - acted.at < timeToNotice / 2
  // Staff who press Enter twice mean the box that was there at first.
  if (isAgain && within !== acted.within) return false
  // Staff who end a text with Enter haven't seen the message that has just taken the focus.
  if (endsText && on.closest('.modal-overlay') && presses(event, on)) return false
  Object.assign(acted, { key, at: performance.now(), within })
  const told = new KeyboardEvent('press', { key, code, bubbles: true, cancelable: true, composed: true })
  if (!on.dispatchEvent(told)) {
    // It was a shortcut.
    acted.isText = false
    return false
  }
  if (!presses(event, on)) return true
  on.click()
  return false
}

/** How long to wait for the next key. Barcode readers are slower on a tablet, where staff hardly type outside a field. */
const patience = ({ keys, text, field }: Run): number =>
  (text && keys >= shortest) || (!field && matchMedia('(pointer: coarse)').matches) ? late : pace

function letGo(): void {
  if (held) press(held)
  held = undefined
}

function end(): void {
  clearTimeout(timer)
  if (!run) return
  const code = { ...run, ended: false }
  const { first, keys, text, field, changed } = code
  run = undefined
  if (keys >= shortest) {
    if (text && typed.code) unended = code.last
    if (text) typed.code?.(code)
    return
  }
  if (changed) field!.dispatchEvent(new Event('change', { bubbles: true }))
  if (keys === 1 && first.event.key === down) held = first
  else if ((keys > 1 || press(first)) && text && !field) typed.text?.(text)
}

/** Adds a key to the run, or begins a new run with it. */
function add(event: KeyboardEvent, sign: string, at: number): void {
  const { key } = event
  run ??= { first: { event, on: focused(), at, isTooEarly: isOutdated(focused()) }, keys: 0, text: '', last: at }
  // A code that begins with Tab has moved the focus.
  if (run.keys === 1 && run.first.event.key === 'Tab') run.first.on.focus()
  if (!run.text) Object.assign(run, fieldInUse())
  Object.assign(run, { keys: run.keys + 1, text: run.text + sign, last: at })
  if (isAnswer(event)) [down, held] = [key, undefined]
  if (!run.field && run.keys > 1) swallow(event)
  // Firefox would open its quick search with / and '. WebKit would type into the last field, if it was read-only or hidden as it
  // lost the focus: 500 became 5004.
  else if (presses(event, event.target) || (!run.field && sign.trim())) event.preventDefault()
}

function hear(event: KeyboardEvent): void {
  const { key, keyCode, timeStamp, repeat, ctrlKey, altKey, metaKey } = event
  // With 229 the key goes to an input method for Chinese: there, Enter ends a word.
  if (keyCode === 229 || ctrlKey || altKey || metaKey) return
  // Up to iPadOS 16, what is hidden keeps the focus.
  if (!focused().getClientRects().length) focused().blur()
  // On many iPads, keys have no time. There, the timers alone tell that a key comes too late for the run.
  if (run && timeStamp - run.last > patience(run)) end()
  const at = timeStamp || performance.now()
  const sign = signOf(event)
  const endsCode = key === 'Enter' || key === 'Tab'
  if (repeat) {
    if (presses(event, event.target)) event.preventDefault()
    return
  }
  letGo()
  const isLate = endsCode && at - unended < latest
  unended = Number.NEGATIVE_INFINITY
  if (isLate) swallow(event)
  else if (!sign && !endsCode) {
    // Arrows and Escape act immediately: no code contains them.
    if (!press({ event, on: focused(), at })) event.preventDefault()
  } else {
    if (run && endsCode && (!run.field || (typed.code && run.keys >= shortest))) {
      const code = { ...run, ended: true }
      Object.assign(run, { text: '', last: at })
      swallow(event)
      if (code.text) typed.code?.(code)
    } else {
      // With so few keys it is no code: some staff press Enter fast after the last letter.
      if (endsCode) end()
      add(event, sign, at)
    }
    clearTimeout(timer)
    const due = at + patience(run!)
    // The second timer lets keys come first that have waited while the page was busy. WebKit sends each only after the one before.
    // It never waits for long, or a tap could overtake the key.
    timer = setTimeout(() => {
      timer = setTimeout(end, Math.min(late, 2 * Math.max(0, performance.now() - due)))
    }, patience(run!))
  }
}

/** Lists and dates change with each key. Their `change` event waits until it's certain that a person has pressed the key. */
function holdBack(event: Event): void {
  const isTyped = run?.text && event.target === run.field && run.field?.matches('select, [type=date]')
  if (!isTyped || !typed.code) return
  event.stopImmediatePropagation()
  run!.changed = true
}

function release(event: KeyboardEvent): void {
  if (event.key !== down) return
  down = undefined
  // Firefox presses a button only now.
  if (presses(event, event.target)) event.preventDefault()
  letGo()
}

/** Call this before anything else listens to keys. */
export function watchPresses(): void {
  window.addEventListener('keydown', hear, true)
  window.addEventListener('keyup', release, true)
  window.addEventListener('change', holdBack, true)
  // After a tap or new text, also a pasted one, the same key again is no double press.
  window.addEventListener('input', () => Object.assign(acted, { key: '' }), true)
  window.addEventListener('pointerdown', () => Object.assign(acted, { key: '', isText: false }), true)
}
