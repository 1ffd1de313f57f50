/*
 * Tests how `listen` orders and isolates event handlers, and that `run` carries on past a step
 * that throws.
 */
import { expect, it, vi } from 'vitest'
import { html, put } from './lib/page/html.ts'
import { listen, op, pos, run } from './pos.ts'

it('runs the rows of a touched element outwards, in their order, with the operations as they are by then', () => {
  const seen: string[] = []
  const noted = (name: string) => () => void seen.push(name)
  Object.assign(pos, { chk_mytoken: noted('old') })
  listen([
    ['click', 'body', noted('body')],
    ['click', '.outer, .both', noted('class')],
    ['click', '#inner', op.chk_mytoken],
    [
      'click',
      '#inner',
      () => {
        throw new Error('one row fails')
      },
    ],
    ['click', 'button', noted('tag')],
    ['click', '#last', (_, event) => event.stopPropagation()],
  ])
  // `op` looks the operation up at each call, so `new` is noted.
  Object.assign(pos, { chk_mytoken: noted('new') })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  put(document.body, html`<div class="outer both"><button id="inner"><i></i></button><button id="last"></button></div>`)

  document.querySelector('i')!.dispatchEvent(new Event('click', { bubbles: true, composed: true }))
  // One row matches the div by two classes, yet runs once.
  expect(seen.splice(0)).toEqual(['new', 'tag', 'class', 'body'])
  document.querySelector<HTMLElement>('#last')!.click()
  // The button's own rows all run before the stop counts, so `tag` is noted, but not `class` or
  // `body`.
  expect(seen).toEqual(['tag'])
})

it('goes on after a step that fails', () => {
  const after = vi.fn()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  Object.assign(pos, {
    setdev: () => {
      throw new Error('broken')
    },
    guard_page: after,
  })
  run([op.setdev, op.guard_page])
  // Steps are called before `attempt` first waits, so nothing needs awaiting here.
  expect(after).toHaveBeenCalledOnce()
})
