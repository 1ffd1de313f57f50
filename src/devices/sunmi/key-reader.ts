const endings = ['Enter', 'NumpadEnter', 'Tab']
const typesHere = 'input:not([type=button], [type=checkbox], [type=radio], [type=hidden]), textarea'

const isTyped = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement && (target.matches(typesHere) || target.isContentEditable)

/**
 * A reader that types its codes like a keyboard, much faster than a person: more than 120 ms after a character the
 * code is over. `read` gets each code, and whether the reader ended it with a key. It has to hear every key first.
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
      // Else the end of a code, or a blank in it, would press the button that was touched last.
      event.preventDefault()
      // Nobody else takes it for a key that was pressed: in the checkout it would submit the sale.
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
