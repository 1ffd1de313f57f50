import { frontBox } from '../lib/page/covers.ts'
import type { Field } from '../lib/page/presses.ts'

/** What staff type replaces the text in these fields, unless it is a note or an address, which people write on. */
const replaced =
  'input:is(:not([type]), [type=email], [type=number], [type=password], [type=search]):not([id*=remark], [id*=reason], [id*=address])'

/** The field whose text staff are changing: they have typed into it, or tapped it, and not ended that yet. */
let begun: Field | undefined

/** The field that had the focus last, and the text that it told of last: by a `change`, or as staff came into it. */
let field: Field | undefined
let told = ''
/** What was typed there since. If it is the same text again, the browser tells of no change. */
let typed: string | undefined
/** Whether the field has told of a change since staff came, typed or pressed Enter. */
let hasTold = false

const isReplaced = (target: EventTarget | null): target is HTMLInputElement =>
  !!(target as Element | null)?.matches?.(replaced)

function come({ target }: Event): void {
  field = target as Field
  told = field.value
  typed = undefined
  hasTold = false
  if (target !== begun && isReplaced(target)) target.select()
}

/** The field that is being tapped for the first time. */
let tapped: HTMLInputElement | undefined

/** A tap elsewhere ends a text, also if it leaves the focus in the field, as on some tablets. */
function beginTap({ target }: Event): void {
  tapped = undefined
  if (begun === document.activeElement && target !== begun) begun = undefined
}

/**
 * The browser would put the cursor where staff tap. The first tap keeps the text selected, and only the next one puts the
 * cursor there. That is settled as the finger comes down: a dialog may move up for the keypad, and the click then misses.
 */
function tap(event: Event): void {
  const { target } = event
  if (target === begun || !isReplaced(target)) return
  event.preventDefault()
  target.focus()
  target.select()
  begun = tapped = target
}

/** Some tablets put the cursor there all the same. */
const endTap = ({ target }: Event): unknown => target === tapped && tapped!.select()

function type({ target }: Event): void {
  if (target !== document.activeElement) return
  begun = target as Field
  typed = begun.value
  hasTold = false
}

function noteTold({ target }: Event): void {
  if (target !== field) return
  told = field!.value
  typed = undefined
  hasTold = true
}

const tell = () => field!.dispatchEvent(new Event('change', { bubbles: true }))

/** Whether staff have typed something that the field hasn't told of. Other code may have used it since, and emptied the field. */
export const isUntold = (): boolean => typed !== undefined && typed === field?.value

function leave({ target }: Event): void {
  if (target === field && isUntold()) tell()
  // Whoever is interrupted by a box goes on where they were.
  if (!frontBox()) begun = undefined
}

/** Enter does what a dialog is for, also if its text is the same as before. */
function end({ target, key }: KeyboardEvent): void {
  if (key !== 'Enter' || target !== field) return
  if (isUntold() || (!hasTold && field!.value && field!.closest('dialog'))) tell()
  hasTold = false
  begun = undefined
  if (target === document.activeElement && isReplaced(target)) target.select()
}

/**
 * Gives a field an earlier text again, in place of what was typed there since. If that is the one which it told of last,
 * there is nothing to tell, and staff write anew.
 */
export function putBack(into: Field, text: string): void {
  into.value = text
  into.dispatchEvent(new Event('input', { bubbles: true }))
  if (text === told) begun = typed = undefined
}

/**
 * One rule for what staff type, on all pages: whoever comes into a field writes anew, and it tells of what they typed when
 * they leave it or press Enter. This hears each event last: a keypad or a feature may have written into the field.
 */
export function watchTyping(): void {
  window.addEventListener('focusin', come)
  window.addEventListener('pointerdown', beginTap, true)
  window.addEventListener('mousedown', tap, true)
  window.addEventListener('click', endTap)
  window.addEventListener('input', type)
  window.addEventListener('change', noteTold, true)
  window.addEventListener('focusout', leave)
  window.addEventListener('press', end as (event: Event) => void)
}
