import { records } from '../../stored.ts'
import { type Key, store } from './store.ts'

/** The values of some keys as texts, to be stored in another place. */
export const copyOf = (keys: readonly Key[]): Record<string, string> =>
  Object.fromEntries(
    keys.filter(store.has).map((key) => {
      const value = store.get(key)
      return [key, typeof value === 'string' ? value : JSON.stringify(value)]
    }),
  )

export function putBack(copy: Record<string, string>): void {
  for (const [key, text] of Object.entries(copy)) store.set(key as 'id', key in records ? JSON.parse(text) : text)
}
