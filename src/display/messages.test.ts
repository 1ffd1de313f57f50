/*
 * Checks that readMessage accepts only objects of a known kind, and returns exactly the fields
 * listed for that kind, as strings.
 */
import { expect, it } from 'vitest'
import { readMessage } from './messages.ts'

it('ignores what isn’t a message, and reads a missing field as an empty one', () => {
  // Every object inherits `constructor`, so the kind has to be looked up among own keys.
  for (const content of ['', 'hello', 'null', '7', '[]', '{}', '{"type":"constructor"}', '{"type":["member"]}']) {
    expect(readMessage(content)).toBeUndefined()
  }
  expect(readMessage('{"type":"connentionok","codeno":12345,"more":1}')).toEqual({
    type: 'connentionok',
    codeno: '12345',
  })
  expect(readMessage('{"type":"finish","msgtext":null}')).toEqual({ type: 'finish', msgtext: '', msgtext2: '' })
})
