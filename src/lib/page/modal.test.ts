/*
 * Checks that closing a lower dialog renumbers the rest: c falls from 112 to 111, so b, opened
 * next, gets 112 and lies on top.
 */
import { expect, it } from 'vitest'
import { html, put } from './html.ts'
import { modal } from './modal.ts'

it('lays a new dialog on all that are open, also when one below them has closed', () => {
  put(document.body, html`${['a', 'b', 'c'].map((id) => html`<dialog id="${id}"></dialog>`)}`)
  modal.open('a')
  modal.open('c')
  modal.close('a')
  modal.open('b')
  const [c, b] = modal.stack()
  expect([c!.id, b!.id]).toEqual(['c', 'b'])
  expect(Number(b!.style.zIndex)).toBeGreaterThan(Number(c!.style.zIndex))
})
