import { vi } from 'vitest'

const write = localStorage.setItem

const used = (): number => Object.entries(localStorage).join('').length

/** Leaves the device room for this many characters. What needs more is refused, as browsers do. */
export function leaveRoom(room: number) {
  const limit = used() + room
  return vi.spyOn(localStorage, 'setItem').mockImplementation((key, text) => {
    const before = localStorage.getItem(key)
    write(key, text)
    if (used() <= limit) return
    if (before === null) localStorage.removeItem(key)
    else write(key, before)
    throw new DOMException('full', 'QuotaExceededError')
  })
}
