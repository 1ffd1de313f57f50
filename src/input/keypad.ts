import { selectOld } from '../lib/page/fields.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { op, type Row } from '../pos.ts'
import { captions, full, type Layout, layouts, numeric } from './keypad-layouts.ts'
import { place } from './keypad-place.ts'
import { putBack } from './typing.ts'

/** The field that the keypad types into, and its text before. */
let field: HTMLInputElement | undefined
let before = ''
/** Whether the field was editable before: an open keypad makes it read-only. */
let editable = false
let layout: Layout = 'number'

const pad = () => el<HTMLElement>('keypad')

function draw(next: Layout): void {
  layout = next
  const key = (name: string) =>
    html`<button data-key="${name}">${name === 'accept' ? both('確認', 'OK') : (captions[name] ?? name)}</button>`
  put(pad(), html`${layouts[layout].map((row) => html`<div>${row.split(' ').map(key)}</div>`)}`)
  pad().dataset.layout = layout
}

/**
 * Begins to type into a field. The field keeps the focus, so that a keyboard on the desk types into it, too. A tap always
 * opens the keypad; the focus alone does so only in the mode for typing on the screen.
 */
function open_keypad(target: HTMLInputElement, event: Event): void {
  if (field !== target) {
    field = target
    before = target.value
    editable = !target.readOnly
  }
  if (event.type !== 'click' && el('keyboardshowhide').value === '1') return
  field.readOnly = true
  draw(field.matches(numeric) ? 'number' : 'letters')
  pad().hidden = false
  placePad()
  window.addEventListener('resize', placePad)
  window.addEventListener('click', finish, true)
}

/** A tap on something else ends the typing. With two thumbs, and on some tablets, the tap itself leaves the focus in the field. */
function finish({ target, detail }: MouseEvent): void {
  const on = target as Element
  // A dialog may move up as its field is tapped: the click is then for what lies around the field.
  if (!field || on.contains(field) || on.closest('#keypad')) return
  // `detail` is 0 if a scan or a key has made the click.
  if (detail) field.blur()
}

/** Moves the keypad to its place, which is another one once the device is turned. */
function placePad(): void {
  if (!field || pad().hidden) return
  const dialog = field.closest('dialog')
  // The keypad for an earlier field may have made the dialog lower than it has to be now.
  if (dialog) dialog.style.maxHeight = ''
  const around = dialog ?? field.closest('.panel, .drawer') ?? field
  const [box, view] = [pad().getBoundingClientRect(), { width: innerWidth, height: innerHeight }]
  const edges = around.getBoundingClientRect()
  const { left, top } = place(box, field.getBoundingClientRect(), edges, view, !!dialog)
  Object.assign(pad().style, { left: `${left}px`, top: `${top}px` })
  if (dialog && left <= edges.right && top <= edges.bottom) {
    // The dialog stays up there when the keypad closes: if it moved back, the next tap would miss.
    dialog.style.maxHeight = `${top - 20}px`
    // Older browsers don't know this one, and keep the line above.
    dialog.style.maxHeight = `min(${top - 20}px, 100% - 24px)`
    dialog.classList.add('lifted')
    field.scrollIntoView({ block: 'nearest' })
  }
  // On a phone held sideways, the keypad may cover its field. Then it shows the text itself.
  const now = field.getBoundingClientRect()
  if (now.right > left && now.bottom > top && now.top < top + box.height) pad().dataset.text = field.value
  else delete pad().dataset.text
}

/** Shows the typed text above the keys if the keypad covers its field. */
function repeat({ value }: HTMLInputElement): void {
  const { dataset } = pad()
  if (dataset.text !== undefined) dataset.text = value
}

export function close_keypad(): void {
  const typedInto = field
  field = undefined
  pad().hidden = true
  if (typedInto?.readOnly) typedInto.readOnly = !editable
}

/** Gives the field back its text: staff have closed the dialog, or pressed Escape, without accepting what they typed. */
function cancel_keypad(): void {
  if (!field) return
  putBack(field, before)
  field.blur()
}

/** Types over the old text or what is selected, or else at the end: a read-only field shows no cursor. */
function type(key: string): void {
  if (!field) return
  selectOld(field)
  const { selectionStart, selectionEnd, value } = field
  const deletes = key === 'back'
  if (selectionStart === selectionEnd)
    field.setSelectionRange(Math.max(0, value.length - Number(deletes)), value.length)
  const text = deletes ? '' : key === 'space' ? ' ' : key
  field.setRangeText(text, field.selectionStart!, field.selectionEnd!, 'end')
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/** Does what Enter does in a dialog. Elsewhere it only ends the typing. */
function accept(): void {
  if (field?.closest('dialog')) field.dispatchEvent(new KeyboardEvent('press', { key: 'Enter', bubbles: true }))
  field?.blur()
}

function press_key(button: HTMLElement): void {
  const key = button.dataset.key!
  if (key === 'accept') accept()
  else if (key === 'shift') draw(layout === 'capitals' ? 'letters' : 'capitals')
  else if (key in layouts) draw(key as Layout)
  else {
    type(key)
    if (layout === 'capitals') draw('letters')
  }
}

/** Escape only closes the keypad. If it closed the dialog around the field as well, half a number would be used. */
function cancel_by_key(_: HTMLInputElement, event: Event): void {
  if (!field?.readOnly || (event as KeyboardEvent).key !== 'Escape') return
  cancel_keypad()
  event.preventDefault()
}

/**
 * An open keypad makes its field read-only, so keys of a keyboard on the desk are typed here. They go into `field`, not into
 * the event's target: the key just before may have moved the focus.
 */
function type_through_keypad(_: HTMLInputElement, event: Event): void {
  const { key, ctrlKey, metaKey, altKey } = event as KeyboardEvent
  if (!field?.readOnly || ctrlKey || metaKey || altKey) return
  if (key === 'Backspace') type('back')
  else if (key.length === 1 && (layout !== 'number' || /[\d.,]/.test(key))) type(key)
  else return
  event.preventDefault()
}

export const keypadRowsFor = (fields: string): Row[] => [
  ['focusin click', fields, open_keypad],
  ['focusout', fields, op.close_keypad],
  ['input', fields, repeat],
  ['keydown', fields, cancel_by_key],
  ['keydown', 'body', type_through_keypad],
  ['Enter', fields, (target) => target.readOnly && target.blur()],
  ['pointerdown', '[data-close]', cancel_keypad],
  ['click', '#keypad button', press_key],
  ['mousedown', '#keypad', (_, event) => event.preventDefault()],
  // Other taps ask the service whether the login is still valid. The keypad's keys needn't.
  ['click', '#keypad', (_, event) => event.stopPropagation()],
]

export const keypadRows: Row[] = keypadRowsFor(`${numeric}, ${full}`)
