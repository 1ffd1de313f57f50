/*
 * Checks which rows `removeControls` takes out: the first is left empty once a and b are gone,
 * while d keeps the second in place.
 */
import { expect, it } from 'vitest'
import { html, put } from './html.ts'
import { removeControls } from './page.ts'

it('takes a row out whose controls are all removed, and no other', () => {
  const row = (field: string, button: string) =>
    html`<div class="row"><input id="${field}"><button id="${button}"></button></div>`
  put(document.body, html`${row('a', 'b')}${row('c', 'd')}`)
  removeControls('#a, #b, #c')
  expect(document.body.innerHTML).toBe('<div class="row"><button id="d"></button></div>')
})
