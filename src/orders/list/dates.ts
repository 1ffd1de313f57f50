import { fullDay, plainDay } from '../../lib/dates.ts'
import { el, show } from '../../lib/page/page.ts'
import { op, type Row } from '../../pos.ts'

/** Writes the first of a month as the service expects it, such as 2025-3-01: without a zero before the month. */
const first = (month: Date) => [month.getFullYear(), month.getMonth() + 1, '01'].join('-')

/** The first and the last day of a named range; undefined if staff pick the days themselves. */
export function datePreset(preset: string, today: Date): [start: string, end: string] | undefined {
  const [year, month, date] = [today.getFullYear(), today.getMonth(), today.getDate()]
  const before = (days: number) => fullDay(new Date(year, month, date - days))
  const ranges: Record<string, [string, string]> = {
    0: [before(0), before(0)],
    1: [before(1), before(1)],
    2: [before(2), before(2)],
    3: [before(6), before(0)],
    4: [first(today), plainDay(today)],
    // “Last month” includes the 1st of the current month, as on older sales screens: staff compare the lists.
    5: [first(new Date(year, month - 1, 1)), first(today)],
    10: ['', ''],
  }
  return ranges[preset]
}

const named = () => datePreset(el('date_range').value, new Date())

/** The days of the search. They are worked out each time it is repeated, since “today” may be over. */
export function searchDates(): () => [start: string, end: string] {
  const preset = el('date_range').value
  const typed: [string, string] = [el('setdate').value, el('setdate_end').value]
  return () => datePreset(preset, new Date()) ?? typed
}

/** Shows the date fields if staff pick the days themselves. */
const get_date_range = (): void => show('.date_range_area', !named())

/** Fills the date fields with this month so far. Once staff have chosen a day, the start stays as it is. */
export function set_order_dates(): void {
  const [from, to] = [el('setdate'), el('setdate_end')]
  const isChosen = [from, to].some(({ value, defaultValue }) => value !== defaultValue)
  const today = new Date()
  to.defaultValue = fullDay(today)
  if (!isChosen) from.defaultValue = fullDay(new Date(today.getFullYear(), today.getMonth(), 1))
}

export const datesRows: Row[] = [
  ['click', '#order_search_btn', op.set_order_dates],
  ['change', '#date_range', get_date_range],
]
