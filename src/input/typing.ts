import { frontBox } from '../lib/page/covers.ts'
import { modal } from '../lib/page/modal.ts'
import type { Field } from '../lib/page/presses.ts'
import { usedAtOnce } from './keypad-layouts.ts'

/** What staff type replaces the text in these fields, unless it is a note, an address, a name or a title: people add to those. */
const replaced =
  'input:is(:not([type]), [type=email], [type=number], [type=password], [type=search])' +
  ':not([id*=remark], [id*=reason], [id*=address], [id*=name], [id*=title])'

/** Nobody puts a cursor into a number: each tap begins it anew. */
const number = '[inputmode=none], [inputmode=numeric], [inputmode=decimal]'

/** The field whose text staff are changing: they have typed into it, or tapped it, and not ended that yet. */
let begun: Field | undefined

/** The field that had the focus last, and the text that it told of last: by a `change`, or as staff came into it. */
let field: Field | undefined
let told = ''
/** What was typed there since. If it is the same text again, the browser tells of no change. */
let typed: string | undefined

const isReplaced = (target: EventTarget | null): target is HTMLInputElement =>
  !!(target as Element | null)?.matches?.(replaced)

/** The field that staff are in while they look at another window. */
let paused: HTMLInputElement | undefined

/**
 * As the window loses the focus, its field stays the active one. Nobody has left it then, nor comes into it again later. So
 * nothing hears of that: half a number must not count.
 */
function lookAway(event: Event): void {
  const { target, type, isTrusted } = event
  if (target !== document.activeElement || !isReplaced(target)) return
  // With Enter, a field tells of a change while staff stay there. So does our own code.
  if (type === 'change' && (!isTrusted || document.hasFocus())) return
  paused = target
  event.stopImmediatePropagation()
}

function lookBack(event: Event): void {
  if (event.target === paused) event.stopImmediatePropagation()
  // A box or a dialog has taken the focus meanwhile, and the browser tells nobody.
  else paused?.dispatchEvent(new Event('focusout', { bubbles: true }))
  paused = undefined
}

function come({ target }: Event): void {
  field = target as Field
  told = field.value
  typed = undefined
  if (target !== begun && isReplaced(target)) target.select()
}

/** The field that is being tapped, unless that puts the cursor there. */
let tapped: HTMLInputElement | undefined

/** A tap elsewhere ends a text, also if it leaves the focus in the field, as on some tablets. */
function beginTap({ target }: Event): void {
  tapped = undefined
  if (begun === document.activeElement && target !== begun) begun = undefined
}

/** The first tap leaves the text selected. The next one puts the cursor where staff tap, but not in a number. */
function tap(event: Event): void {
  const { target } = event
  if (!isReplaced(target)) return
  const isNumber = target.matches(number)
  if (target === begun && !isNumber) return
  // What is selected already would lose that only after the click.
  if (target === document.activeElement) {
    // A number may be tapped again because the keyboard has closed, and the browser has to open it.
    if (isNumber) target.setSelectionRange(0, 0)
    else event.preventDefault()
  }
  begun = tapped = target
}

/**
 * The browser has put the cursor there, unless staff have selected a part of the text. The click may be for something else: a
 * dialog moves up for the keypad as soon as its field has the focus.
 */
function endTap(): void {
  if (tapped?.selectionStart === tapped?.selectionEnd) tapped?.select()
  tapped = undefined
}

function type({ target }: Event): void {
  if (target !== document.activeElement) return
  begun = target as Field
  typed = begun.value
}

function noteTold({ target }: Event): void {
  if (target !== field) return
  told = field!.value
  typed = undefined
}

const tell = () => field!.dispatchEvent(new Event('change', { bubbles: true }))

/** Whether staff have typed something that the field hasn't told of. Other code may have used it since, and emptied the field. */
export const isUntold = (): boolean => typed !== undefined && typed === field?.value

/** Whether a box or a dialog has opened over the field that staff were in. */
function isInterrupted(into: Field): boolean {
  const front = frontBox() ?? modal.stack().at(-1)
  return !!front && !front.contains(into)
}

/**
 * A box or a dialog may open while staff type. Half a number must not count, so they begin it anew. A text that waits for a
 * button stays, and they go on there later.
 */
function dropHalf(event: Event): void {
  const { target } = event
  if (target !== begun || target !== field || !isUntold() || !field.matches(usedAtOnce) || !isInterrupted(field)) return
  event.stopImmediatePropagation()
  putBack(field, told)
}

function leave({ target }: Event): void {
  if (target === field && isUntold()) tell()
  // Whoever is interrupted goes on there later.
  if (target === begun && !isInterrupted(begun!)) begun = undefined
}

/** Ends the text that staff are typing: the field tells of it, and what they type next is a new one. */
export function endText(): void {
  if (isUntold()) tell()
  begun = undefined
  if (field === document.activeElement && isReplaced(field!)) field.select()
}

/** Leads staff back to what they have to correct: they type a number anew, and go on at the end of a text. */
export function correct(wrong: HTMLInputElement): void {
  const isNumber = wrong.matches(number)
  begun = isNumber ? undefined : wrong
  wrong.focus()
  wrong.setSelectionRange(isNumber ? 0 : wrong.value.length, wrong.value.length)
}

/** Enter ends a text, whatever it opens then. */
const end = ({ target, key }: KeyboardEvent) => key === 'Enter' && target === field && isReplaced(target) && endText()

/**
 * Gives a field an earlier text again, in place of what was typed there since. If that is the one which it told of last,
 * there is nothing to tell, and staff write anew, unless they had typed the same once more.
 */
export function putBack(into: Field, text: string, wasUntold = false): void {
  into.value = text
  into.dispatchEvent(new Event('input', { bubbles: true }))
  if (text === told && !wasUntold) begun = typed = undefined
}

/** Gives the field in use the text again that it told of last. */
export const dropText = (): void => void (field && putBack(field, told))

/**
 * One rule for what staff type, on all pages: whoever comes into a field writes anew, and it tells of what they typed when
 * they leave it or press Enter. What is typed and left is heard last: a keypad or a feature may have written into the field.
 */
export function watchTyping(): void {
  for (const type of ['focusout', 'change']) window.addEventListener(type, lookAway, true)
  window.addEventListener('focusin', lookBack, true)
  window.addEventListener('change', dropHalf, true)
  window.addEventListener('focusin', come)
  window.addEventListener('pointerdown', beginTap, true)
  window.addEventListener('mousedown', tap, true)
  window.addEventListener('click', endTap, true)
  window.addEventListener('input', type)
  window.addEventListener('change', noteTold, true)
  window.addEventListener('focusout', leave)
  window.addEventListener('press', end as (event: Event) => void, true)
}
