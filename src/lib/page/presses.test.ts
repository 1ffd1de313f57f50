/*
 * Plays keys into `watchPresses` on a fake clock and checks what becomes of them: a scanned code,
 * a text, a press, a click or nothing. The helpers send keys to whatever has the focus and move
 * the clock, while handlers and listeners write each outcome into `done`. The module under test
 * keeps its run, timers and last key between tests, so a test should let its keys run out.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { dialog } from './dialog.ts'
import { html, put } from './html.ts'
import { el } from './page.ts'
import { typed, watchPresses } from './presses.ts'
import { agreed, agreedAllTheSame } from './sure.ts'

const done: string[] = []
/**
 * The time that timed keys carry. `wait` moves it together with the fake clock; tests that move it
 * alone make keys arrive late.
 */
let now = 0
/** On many iPads, keys have no time. */
let isTimed = false

function send(kind: 'keydown' | 'keyup', key: string): void {
  const event = new KeyboardEvent(kind, { key, bubbles: true, cancelable: true, composed: true })
  // With 0, `hear` can't tell from the times that a run is over, so the timers alone must end it.
  Object.defineProperty(event, 'timeStamp', { value: isTimed ? now : 0 })
  document.activeElement!.dispatchEvent(event)
}

/** A key that is released at once. */
function stroke(key: string): void {
  send('keydown', key)
  send('keyup', key)
}

function wait(pause: number): void {
  now += pause
  vi.advanceTimersByTime(pause)
}

/** Keys with the milliseconds between them, and longer pauses. */
function type(pause: number, ...keys: (string | number)[]): void {
  for (const key of keys) {
    if (typeof key === 'string') stroke(key)
    wait(typeof key === 'string' ? pause : key)
  }
  // Outlasts the last run, and the 500 ms in which an Enter still counts as the end of a code.
  wait(500)
}

beforeEach(() => {
  vi.useFakeTimers()
  isTimed = false
  now = performance.now()
  done.length = 0
  put(
    document.body,
    html`<button id="button"></button><input id="field"><select id="choice"><option>1<option>2</select>`,
  )
  typed.code = ({ text }) => done.push(`code ${text}`)
  typed.text = (text) => done.push(`text ${text}`)
  watchPresses()
  // A tap makes the page forget the keys of the last test.
  window.dispatchEvent(new Event('pointerdown'))
})
afterEach(() => void vi.useRealTimers())
document.addEventListener('press', (event) => done.push(`press ${(event as KeyboardEvent).key}`))
document.addEventListener('click', ({ target }) => done.push(`click ${(target as Element).id}`))

const enter = ['press Enter', 'click button']

// Each row holds a title, the id to focus, the milliseconds after each key, the keys (a number is
// an extra pause) and the expected log. At 140 ms each digit of 1250 outlives its run and acts
// alone; at 10 ms, 48910 passes four keys and becomes a code.
it.each([
  ['a person at a button', 'button', 100, ['Enter', ' '], [...enter, 'press  ', 'click button']],
  ['a person without a field', '', 100, ['`', 't'], ['press `', 'text `', 'press t', 'text t']],
  ['a person in a field', 'field', 100, ['t', 'Enter'], ['press t', 'press Enter']],
  ['a person who types a price', 'field', 140, [...'1250'], [...'1250'].map((key) => `press ${key}`)],
  ['a code at a button', 'button', 10, [...'`4 89\\', 'Enter'], ['code `4 89\\']],
  ['a code of several lines', 'button', 10, ['Tab', ...'WIFI', 'Tab', ...' x', 'Enter'], ['code WIFI', 'code  x']],
  ['two codes in a field', 'field', 10, [...'48910', 'Enter', ...'48911', 'Enter'], ['code 48910', 'code 48911']],
  ['a code without an end', 'field', 10, [...'48910'], ['code 48910']],
  ['Enter long after its code', 'button', 10, [...'48910', 300, 'Enter'], ['code 48910']],
  ['a person after such a code', 'button', 10, [...'48910', 300, 'Enter', 99, 'Enter'], ['code 48910', ...enter]],
  ['a person after a whole code', 'button', 10, [...'48910', 'Enter', 200, 'Enter'], ['code 48910', ...enter]],
  ['a code on a list', 'choice', 10, [...'22910', 'Enter'], ['code 22910']],
  ['two fast fingers in a field', 'field', 10, ['5', 'Enter'], ['press 5', 'press Enter']],
  ['two fast fingers without one', '', 10, ['t', 'e'], ['text te']],
])('tells %s', (_, place, pause, keys, expected) => {
  el(place).focus()
  type(pause, ...keys)
  expect(done).toEqual(expected)
})

it('lets keys that have waited for a busy page act in their order', () => {
  isTimed = true
  el('field').focus()
  // Only the keys' times move on, not the timers. ArrowDown is 100 ms younger than Enter, more
  // than the 50 that a run allows, so `hear` ends the run and Enter acts first.
  for (const key of ['Enter', 'ArrowDown']) {
    stroke(key)
    now += 100
  }
  expect(done).toEqual(['press Enter', 'press ArrowDown'])
})

it('knows a code by the times of its keys, though a busy page gets each key only after the one before', () => {
  isTimed = true
  el('field').focus()
  // The first key is 160 ms old when it arrives. Its timer fires after 50 ms, finds it 160 ms
  // overdue and waits 120 more, the limit. The next key comes at 60 ms, so it still joins the run.
  now -= 160
  for (const key of [...'48910', 'Enter']) {
    stroke(key)
    now += 4
    vi.advanceTimersByTime(60)
  }
  wait(1000)
  expect(done).toEqual(['code 48910'])
})

it('lets a key act soon, even if its time is far behind that of the page', () => {
  isTimed = true
  // The extra wait is capped at 120 ms however old the key is, so it acts after 50 + 120 = 170 ms.
  now -= 60_000
  stroke('t')
  vi.advanceTimersByTime(200)
  expect(done).toEqual(['press t', 'text t'])
})

it('types into nothing that is hidden, though it keeps the focus up to iPadOS 16', () => {
  el('field').focus()
  el('field').getClientRects = () => [] as unknown as DOMRectList
  type(100, '5')
  expect(done).toEqual(['press 5', 'text 5'])
})

it('acts once a key is released, so that a box that it opens hears none of it', () => {
  el('button').focus()
  const press = (kind: string, repeat = false) =>
    el('button').dispatchEvent(new KeyboardEvent(kind, { key: 'Enter', repeat, bubbles: true, cancelable: true }))
  press('keydown')
  vi.advanceTimersByTime(500)
  // The false is what `dispatchEvent` gives for a prevented event: the repeated Enter must not
  // reach the browser's own click.
  expect([press('keydown', true), done]).toEqual([false, []])
  press('keyup')
  expect(done).toEqual(['press Enter', 'click button'])
})

it('acts before the next key is typed, for those who type fast', () => {
  el('field').focus()
  send('keydown', 'Enter')
  wait(100)
  // Enter has been held since its run ended. This key lets it act and empties `held`, so the keyup
  // below finds nothing to repeat.
  send('keydown', '5')
  expect(done).toEqual(['press Enter'])
  send('keyup', 'Enter')
  expect(done).toEqual(['press Enter'])
})

it('takes a double Enter for the box that was there at first', () => {
  put(
    document.body,
    html`${[1, 2].map((box) => html`<div class="modal-overlay"><button id="box${box}"></button></div>`)}`,
  )
  el('box1').addEventListener('click', () => el('box2').focus())
  el('box1').focus()
  // The first Enter acts at about 50 ms and moves the focus to the second box. The next comes at
  // 150, so 100 ms later: less than 350 / 2 = 175, and in another box, so it is dropped.
  type(150, 'Enter', 'Enter')
  expect(done).toEqual(['press Enter', 'click box1'])
  type(150, 'Enter')
  expect(done.slice(2)).toEqual(['press Enter', 'click box2'])
  // Once something was pasted into the second box, Enter counts there.
  el('box1').focus()
  stroke('Enter')
  wait(150)
  document.activeElement!.dispatchEvent(new Event('input', { bubbles: true }))
  type(150, 'Enter')
  expect(done.slice(4)).toEqual(['press Enter', 'click box1', 'press Enter', 'click box2'])
})

it.each<[what: string, ask: (text: string) => unknown, isAnswered: boolean]>([
  ['takes a quick answer to a question', agreed, true],
  ['leaves a warning open until staff can have read it', agreedAllTheSame, false],
  ['leaves a message open as long', dialog.alert, false],
])('%s', (_, ask, isAnswered) => {
  vi.restoreAllMocks()
  ask('$68?')
  // The first Enter comes 200 ms after the box opened, the second at 200 + 50 + 500 = 750, well
  // past `timeToNotice`.
  wait(200)
  type(50, 'Enter')
  expect(!document.querySelector('.modal-overlay')).toBe(isAnswered)
  type(50, 'Enter')
  expect(document.querySelector('.modal-overlay')).toBeNull()
})

it('closes no message with an Enter that ends what staff were typing when it took the focus', () => {
  put(document.body, html`<input id="count"><div class="modal-overlay"><button id="ok"></button></div>`)
  const clicks = () => done.filter((what) => what.startsWith('click')).length
  el('count').focus()
  type(150, '1', '2')
  el('ok').focus()
  // Staff may go on typing without a look at the message.
  type(150, 'Enter', '7', 'Enter')
  expect(clicks()).toBe(0)
  // The refused Enter before this one has already cleared `isText`.
  type(150, 'Enter')
  expect(clicks()).toBe(1)
  // After a tap or a shortcut staff expect a question, so Enter counts.
  el('count').focus()
  type(150, '3')
  el('count').dispatchEvent(new Event('pointerdown', { bubbles: true }))
  el('ok').focus()
  type(150, 'Enter')
  expect(clicks()).toBe(2)
  el('count').focus()
  el('count').addEventListener('press', (event) => event.preventDefault(), { once: true })
  type(150, '`')
  el('ok').focus()
  type(150, 'Enter')
  expect(clicks()).toBe(3)
})

it('tells of a list that changes with each key only once a person has pressed it', () => {
  const choice = el('choice')
  // Changes the list at each key, as a browser may. `hear` listens on the window in the capture
  // phase and has run by then, so `holdBack` finds the key in the run.
  choice.addEventListener('keydown', ({ key }) => {
    choice.value = key
    choice.dispatchEvent(new Event('change'))
  })
  choice.addEventListener('change', () => done.push(`chosen ${choice.value}`))
  choice.focus()
  type(10, ...'22910')
  expect(done).toEqual(['code 22910'])
  type(100, '2')
  // A code drops the held `change`; for a single key, `end` sends it just before the press.
  expect(done.slice(1)).toEqual(['chosen 2', 'press 2'])
})

it('does not press a button if a box has opened over it since the key went down', () => {
  el('button').focus()
  const press = (kind: string) => el('button').dispatchEvent(new KeyboardEvent(kind, { key: 'Enter', bubbles: true }))
  press('keydown')
  // `press` looks for `inert` when the key acts, not when it goes down, so even the `press` event
  // stays away.
  el('button').toggleAttribute('inert', true)
  press('keyup')
  vi.advanceTimersByTime(500)
  expect(done).toEqual([])
})

it('leaves the keys of an input method to it', () => {
  el('field').focus()
  el('field').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', keyCode: 229, bubbles: true }))
  vi.advanceTimersByTime(500)
  expect(done).toEqual([])
})
