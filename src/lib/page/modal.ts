import { lastOf } from '../lists.ts'
import { coverRest, frontBox } from './covers.ts'
import { emptyFields } from './fields.ts'
import { all, el, nameByHeading } from './page.ts'

/** The id of each open dialog, and the element that had the focus before it opened. */
const openers = new Map<string, Element | null>()

/** Only the dialog in front is in use: the page and the dialogs that it lies on are dimmed. */
function coverOthers(): void {
  const open = modal.stack()
  document.body.classList.toggle('covered', open.length > 0)
  for (const [at, dialog] of open.entries()) {
    dialog.style.zIndex = String(111 + at)
    dialog.classList.toggle('behind', at < open.length - 1)
  }
  coverRest()
}

/**
 * The page's own dialogs: `<dialog class="modal" id="…">`. They aren't modal to the browser, for toasts and the
 * on-screen keypads have to stay in reach above them.
 */
export const modal = {
  isOpen: (id: string): boolean => el<HTMLDialogElement>(id).open === true,

  /** The open dialogs, the topmost last. */
  stack: (): HTMLElement[] => [...openers.keys()].map((id) => el<HTMLElement>(id)),

  /**
   * Remembers the dialog in front, and gives a function that tells later whether staff have closed it, and so given up what
   * they began there.
   */
  isGivenUp(): () => boolean {
    const front = lastOf(modal.stack().filter(({ id }) => modal.isOpen(id)))
    return () => !!front && !modal.isOpen(front.id)
  },

  open(id: string): void {
    const dialog = document.getElementById(id) as HTMLDialogElement | null
    if (!dialog) return
    nameByHeading(dialog)
    if (dialog.open) return
    openers.set(id, document.activeElement)
    // `show()` would give the focus to a field by itself, and WebKit then puts the cursor before the field's text.
    dialog.open = true
    const first = all(`#${id} [autofocus]`).find((field) => field.offsetParent) ?? dialog
    if (first === dialog) dialog.tabIndex = -1
    // A scanned product may open this dialog under a message box. The box keeps the focus.
    const wanted = frontBox()?.querySelector<HTMLElement>('.btn-ok') ?? first
    wanted.focus()
    coverOthers()
  },

  /**
   * Also empties the fields: what was entered for one customer or order must not be used for another. They keep their text in a
   * dialog with `data-stays`, and after an `unanswered` request, which staff may have to send again.
   */
  close(id: string, how: 'unanswered' | '' = ''): void {
    const dialog = document.getElementById(id) as HTMLDialogElement | null
    if (!dialog?.open) return
    dialog.close(how)
    dialog.classList.remove('lifted')
    dialog.style.maxHeight = ''
    const opener = openers.get(id)
    openers.delete(id)
    dialog.classList.remove('behind')
    coverOthers()
    // A dialog that was opened from this one may still be open: the focus must not go behind it.
    const front = lastOf(modal.stack())
    if (opener instanceof HTMLElement && (!front || front.contains(opener))) opener.focus({ preventScroll: true })
    // After the other handlers of the same tap have run: they may still read the dialog's fields.
    queueMicrotask(() => {
      if (!dialog.returnValue && !dialog.matches('[data-stays]')) emptyFields(id)
      dialog.dispatchEvent(new Event('closed', { bubbles: true }))
    })
  },

  closeAll(how?: 'unanswered'): void {
    for (const { id } of modal.stack().reverse()) modal.close(id, how)
  },

  toggle: (id: string): void => (modal.isOpen(id) ? modal.close(id) : modal.open(id)),
}
