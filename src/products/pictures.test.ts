/*
 * Checks the address that a product's picture gets, with a usable file name and without one.
 */
import { expect, it } from 'vitest'
import { itemPicture } from './pictures.ts'

it('shows the same picture for every product without one, however the service says that', () => {
  expect([undefined, '', 'null', '""', 'undefined'].map((file) => itemPicture(file))).toEqual(
    Array(5).fill('nofoto.svg'),
  )
  expect(itemPicture('tea.jpg')).toContain('items/tea.jpg?')
})
