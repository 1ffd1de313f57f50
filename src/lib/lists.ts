/** A value that travels as JSON text. Nothing comes back of one that can't be read: an empty text, "null", a broken one. */
export function parsed<Value>(text: unknown): Value | undefined {
  if (typeof text !== 'string') return (text as Value) ?? undefined
  try {
    return JSON.parse(text) ?? undefined
  } catch {
    return undefined
  }
}

/** Whether the service told anything: it writes "nothing" in many ways. */
export const present = (value: unknown): boolean =>
  !['', 'null', 'undefined', 'NaN', '""', '{}'].includes(String(value ?? '').trim())

/** A mark that the service sets: it writes 1, as a number or as a text. */
export const isOn = (mark: unknown): boolean => Number(mark) === 1

/**
 * A list that travels as JSON text, or as itself. One that lacks an entry arrives as a record: `{"0": …, "2": …}`. What is
 * no list is an empty one.
 */
export function listed<Entry>(list: readonly Entry[] | null | undefined): Entry[]
export function listed<Entry>(text: unknown): Entry[]
export function listed(text: unknown): unknown[] {
  const list = parsed(text)
  if (Array.isArray(list)) return list
  const isList = !!list && typeof list === 'object' && Object.keys(list).every((place) => /^\d+$/.test(place))
  return isList ? Object.values(list) : []
}
