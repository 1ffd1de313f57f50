/*
 * Drives keyReader with synthetic keydown events on fake timers, so that only the test decides how
 * much time lies between two keys. The keys of one type() call arrive without any pause, like
 * those of a reader.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { html, put } from '../../lib/page/html.ts'
import { keyReader } from './key-reader.ts'

const read = vi.fn()
let hear: (event: KeyboardEvent) => void

function type(keys: string[], into: HTMLElement = document.body): KeyboardEvent {
  const events = keys.map((key) => new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  for (const event of events) into.dispatchEvent(event)
  return events.at(-1)!
}

beforeEach(() => {
  vi.useFakeTimers()
  read.mockReset()
  hear = keyReader(read)
  // Listening on window in the capture phase lets the reader hear a key before the listener on
  // body, which it can then keep from hearing it.
  window.addEventListener('keydown', hear, true)
})
afterEach(() => {
  window.removeEventListener('keydown', hear, true)
  vi.useRealTimers()
})

it.each(['Enter', 'Tab'])('reads a code that ends with %s, which nothing else takes for a press', (end) => {
  const pressed = vi.fn()
  document.body.addEventListener('keydown', ({ key }) => key === end && pressed())
  expect(type(['4', 'Shift', 'A', '1', end]).defaultPrevented).toBe(true)
  expect(read.mock.calls).toEqual([['4A1', true]])
  expect(pressed).not.toHaveBeenCalled()
  // With nothing typed, the ending key reads no empty code.
  type([end])
  vi.runAllTimers()
  expect(read).toHaveBeenCalledOnce()
})

it('takes slow keys for what they are: a person at the keyboard', () => {
  type(['4'])
  // Each character restarts the 120 ms: after 119 ms the 2 still joins the 4, but 120 ms after the
  // 2 the code is over, unended.
  vi.advanceTimersByTime(119)
  type(['2'])
  vi.advanceTimersByTime(120)
  type(['7', 'Enter'])
  expect(read.mock.calls).toEqual([
    ['42', false],
    ['7', true],
  ])
})

it('leaves a field its own keys', () => {
  put(document.body, html`<input id="search"><textarea></textarea>`)
  for (const field of document.querySelectorAll<HTMLElement>('input, textarea')) {
    expect(type(['4', 'Enter'], field).defaultPrevented).toBe(false)
  }
  expect(read).not.toHaveBeenCalled()
})
