/** Reads a value that was sent or stored as JSON text. Gives undefined for an empty text, "null" and broken JSON. */
export function parsed<Value>(text: unknown): Value | undefined {
  if (typeof text !== 'string') return (text as Value) ?? undefined
  try {
    return JSON.parse(text) ?? undefined
  } catch {
    return undefined
  }
}

/** Whether a field of an answer holds a value: the service writes an empty one in many ways. */
export const present = (value: unknown): boolean =>
  !['', 'null', 'undefined', 'NaN', '""', '{}'].includes(String(value ?? '').trim())

/** Whether the service has set a flag: it writes 1, as a number or as a text. */
export const isOn = (mark: unknown): boolean => Number(mark) === 1

/** The entries of a list, or of JSON text with one; undefined for anything else. */
function entriesOf(text: unknown): unknown[] | undefined {
  const list = parsed(text)
  // A list from which the service has taken an entry comes as a record: `{"0": …, "2": …}`.
  const isList = !!list && typeof list === 'object' && Object.keys(list).every((place) => /^\d+$/.test(place))
  return isList ? Object.values(list) : undefined
}

/** Reads a list as `listed` does, but with its empty entries: for a list whose places matter. */
export const wholeList = <Entry>(text: unknown): Entry[] => (entriesOf(text) ?? []) as Entry[]

/** Reads a list, also from JSON text, without its empty entries. Anything else counts as an empty list. */
export function listed<Entry>(list: readonly Entry[] | null | undefined): Entry[]
export function listed<Entry>(text: unknown): Entry[]
export function listed(text: unknown): unknown[] {
  return wholeList(text).filter(present)
}

/** Reads records of which there may be only one: the service then may send it without a list around it. */
export function oneOrMore<Entry extends object>(value: Entry | readonly Entry[] | null | undefined): Entry[] {
  return value && !entriesOf(value) ? [value as Entry] : listed<Entry>(value)
}

/** The last entry of a list, or the one so many places before it. */
export const lastOf = <Entry>(list: readonly Entry[], before = 0): Entry | undefined => list[list.length - 1 - before]
