/*
 * Checks that loadManager answers a library that throws on loading, or lacks the wanted export,
 * with undefined and a console error that gives the reason.
 */
import { expect, it, vi } from 'vitest'
import { settings } from '../../installation.ts'
import { loadManager } from './manager.ts'

it.each([
  ['data:text/javascript,throw new Error("It needs another library")', 'It needs another library'],
  ['data:text/javascript,export const printManager = {}', 'exports no "manager"'],
])('says in the console what is wrong with %s', async (file, reason) => {
  vi.spyOn(settings, 'print_manager', 'get').mockReturnValue(file)
  const said = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(await loadManager()).toBeUndefined()
  // String joins the arguments of the call, so the label and the error's message are searched
  // together.
  expect(String(said.mock.calls[0])).toContain(reason)
})
