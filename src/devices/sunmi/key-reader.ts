const endings = ['Enter', 'NumpadEnter', 'Tab']
const typesHere = 'input:not([type=button], [type=checkbox], [type=radio], [type=hidden]), textarea'

const isTyped = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement && (target.matches(typesHere) || target.isContentEditable)

/**
 * For a reader that types its codes like a keyboard, but much faster than a person: 120 ms after a character the code is
 * over. `read` gets each code, and whether it ended with a key such as Enter. The result has to hear each `keydown` first.
 */
export function keyReader(read: (code: string, ended: boolean) => void): (event: KeyboardEvent) => void {
  let typed = ''
  let timer: ReturnType<typeof setTimeout> | undefined
  const end = (ended: boolean) => {
    clearTimeout(timer)
    const code = typed
    typed = ''
    if (code) read(code, ended)
  }
  return (event) => {
    if (isTyped(event.target)) return
    if (endings.includes(event.key)) {
      // Otherwise this key, like a blank in a code, would press the button that was tapped last.
      event.preventDefault()
      // No row may take it for a key that staff have pressed: in the checkout, Enter submits the sale.
      if (typed) event.stopImmediatePropagation()
      end(true)
    } else if (event.key.length === 1) {
      if (event.key === ' ' && typed) event.preventDefault()
      typed += event.key
      clearTimeout(timer)
      timer = setTimeout(end, 120, false)
    }
  }
}
