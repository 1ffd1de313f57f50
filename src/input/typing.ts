import { lastOf } from '../lib/lists.ts'
import { frontBox } from '../lib/page/covers.ts'
import { selectOld, selectText, typeOver } from '../lib/page/fields.ts'
import { modal } from '../lib/page/modal.ts'
import type { Field } from '../lib/page/presses.ts'
import { usedAtOnce } from './keypad-layouts.ts'

/** What staff type replaces the text in these fields, unless it is one of `notes`. */
const replaced = 'input:not([type]), [type=email], [type=password], [type=search]'
/**
 * People add to notes, addresses, names and titles. But an expense's note is replaced like its amount: both may still be the last
 * expense's, whose answer was lost.
 */
const notes = '[id*=remark]:not([id^=pay]), [id*=reason], [id*=address], [id*=name], [id*=title]'

/** Each tap selects the whole number: staff type it anew rather than change a digit. */
const number = '[inputmode=none], [inputmode=numeric], [inputmode=decimal]'

/** The field whose text staff are changing: they have tapped it or typed into it, and neither left it nor pressed Enter. */
let begun: Field | undefined

/** The field that had the focus last, and its text at its latest `change` event; before any, the text that staff found there. */
let field: Field | undefined
let reported = ''
/**
 * What staff have typed into `field` since its latest `change` event. If it is the old text again, the browser sends no event,
 * but `tell` does.
 */
let typed: string | undefined

const isReplaced = (target: EventTarget | null): target is HTMLInputElement =>
  !!(target as Element | null)?.matches?.(replaced) && !(target as Element).matches(notes)

/** The field that staff are in while they look at another window. */
let paused: HTMLInputElement | undefined

/**
 * When staff switch to another window, the browser reports that they have left the field. No handler may hear of that, or it
 * would use half a number.
 */
function lookAway(event: Event): void {
  const { target, type, isTrusted } = event
  if (target !== document.activeElement || !isReplaced(target)) return
  // Enter and our own code send a `change` while staff stay in the field.
  if (type === 'change' && (!isTrusted || document.hasFocus())) return
  paused = target
  event.stopImmediatePropagation()
}

function lookBack(event: Event): void {
  if (event.target === paused) event.stopImmediatePropagation()
  // Staff came back to the window, but a dialog has taken the field's focus there. The browser sends no event for that.
  else paused?.dispatchEvent(new Event('focusout', { bubbles: true }))
  paused = undefined
}

function come({ target }: Event): void {
  field = target as Field
  reported = field.value
  typed = undefined
  if (target !== begun && isReplaced(target)) selectText(target)
}

/** The field that is being tapped, if its text is to be selected. */
let tapped: HTMLInputElement | undefined

/** A tap elsewhere ends the typing, even on tablets where the field keeps the focus. */
function beginTap({ target }: Event): void {
  tapped = undefined
  if (begun === document.activeElement && target !== begun) begun = undefined
}

/** The first tap leaves the text selected. The next one puts the cursor where staff tap, but not in a number. */
function tap(event: Event): void {
  const { target } = event
  if (!isReplaced(target)) return
  const isNumber = target.matches(number)
  if (target === begun && !isNumber) {
    typeOver(target, false)
    return
  }
  // In a selected text, the browser sets the cursor only after the click, too late for `endTap` to select the text again.
  if (target === document.activeElement) {
    // A number may be tapped again because the keyboard has closed, and the browser has to open it.
    if (isNumber) target.setSelectionRange(0, 0)
    else event.preventDefault()
  }
  begun = tapped = target
}

/**
 * Selects the text again if the browser has put a cursor there, but not if staff have selected a part. The click's own target
 * may be wrong: a dialog moves up for the keypad as soon as its field has the focus.
 */
function endTap(): void {
  if (tapped && tapped.selectionStart === tapped.selectionEnd) selectText(tapped)
  tapped = undefined
}

/** The first key replaces the old text, wherever the cursor is by then. With an arrow, staff put it there themselves. */
function beginText({ key, defaultPrevented }: KeyboardEvent): void {
  const { activeElement } = document
  if (defaultPrevented || !isReplaced(activeElement)) return
  if (/^(Arrow|Home|End)/.test(key)) typeOver(activeElement, false)
  else selectOld(activeElement)
}

function type({ target }: Event): void {
  if (target !== document.activeElement) return
  begun = target as Field
  typed = begun.value
  typeOver(target as HTMLInputElement, false)
}

function noteReported({ target }: Event): void {
  if (target !== field) return
  reported = field!.value
  typed = undefined
}

const tell = () => field!.dispatchEvent(new Event('change', { bubbles: true }))

/** Whether staff have typed something that had no `change` event yet. Other code may have used it since, and emptied the field. */
export const isUnreported = (): boolean => typed !== undefined && typed === field?.value

/** Whether a box or a dialog has opened over the field that staff were in. */
function isInterrupted(into: Field): boolean {
  const front = frontBox() ?? lastOf(modal.stack())
  return !!front && !front.contains(into)
}

/**
 * A box or a dialog may open while staff type. Half a number must not be used, so the field gets its old text back. A text that
 * is only read after a tap on a button stays.
 */
function dropHalf(event: Event): void {
  const { target } = event
  if (target !== begun || target !== field || !isUnreported() || !field.matches(usedAtOnce) || !isInterrupted(field))
    return
  event.stopImmediatePropagation()
  putBack(field, reported)
}

function leave({ target }: Event): void {
  if (target === field && isUnreported()) tell()
  // Staff who are interrupted go on there later.
  if (target === begun && !isInterrupted(begun!)) begun = undefined
}

/** Ends the text that staff are typing: its `change` event comes now, and the next key begins a new text. */
export function endText(): void {
  if (isUnreported()) tell()
  begun = undefined
  if (field === document.activeElement && isReplaced(field!)) selectText(field)
}

/**
 * Takes the focus from the field in use, so that its text counts. On some tablets, a tap on a button doesn't do that. Call this
 * before a message box opens, which would keep the field from reporting its text.
 */
export const leaveField = () => document.querySelector<HTMLElement>('input:focus')?.blur()

/** Leads staff back to what they have to correct: they type a number anew, and go on at the end of a text. */
export function correct(wrong: HTMLInputElement): void {
  const isNumber = wrong.matches(number)
  begun = isNumber ? undefined : wrong
  wrong.focus()
  wrong.setSelectionRange(isNumber ? 0 : wrong.value.length, wrong.value.length)
  typeOver(wrong, isNumber)
}

/** Enter ends a text, also if it opens a dialog. */
const end = ({ target, key }: KeyboardEvent) => key === 'Enter' && target === field && isReplaced(target) && endText()

/**
 * Gives a field an earlier text again. If other code knows that text from a `change` event, no new event follows, and the next
 * key replaces it. `wasUnreported`: staff had typed that text before a scan, so an event is still due.
 */
export function putBack(into: Field, text: string, wasUnreported = false): void {
  into.value = text
  into.dispatchEvent(new Event('input', { bubbles: true }))
  if (text === reported && !wasUnreported) begun = typed = undefined
}

/** Drops what was typed into the field in use since its last `change` event. */
export const dropText = (): void => void (field && putBack(field, reported))

/**
 * One rule for all pages: the first key in a field replaces its text, and `change` comes when staff leave it or press Enter.
 * `keydown`, `input` and `focusout` are heard after all other handlers: a keypad or a feature may have written into the field.
 */
export function watchTyping(): void {
  for (const type of ['focusout', 'change']) window.addEventListener(type, lookAway, true)
  window.addEventListener('focusin', lookBack, true)
  window.addEventListener('change', dropHalf, true)
  window.addEventListener('focusin', come)
  window.addEventListener('pointerdown', beginTap, true)
  window.addEventListener('mousedown', tap, true)
  window.addEventListener('click', endTap, true)
  window.addEventListener('keydown', beginText)
  window.addEventListener('input', type)
  window.addEventListener('change', noteReported, true)
  window.addEventListener('focusout', leave)
  window.addEventListener('press', end as (event: Event) => void, true)
}
