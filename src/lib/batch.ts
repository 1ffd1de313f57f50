import { dialog } from './dialog.ts'

/** Null: done. Else why it wasn't; `lost`: nobody knows whether it was. */
export type Result = null | { why: string; lost?: boolean }

export interface Account<Item> {
  done: Item[]
  failed: { item: Item; why: string }[]
  /** Not tried any more, since an answer stayed away. */
  left: Item[]
}

/**
 * Does the same with one thing after another, and shows how far it is. It goes on after a refusal, but not without an
 * answer: what would follow has no better prospects. `act` answers nothing once the login has ended; then nobody is left
 * to give an account to.
 */
export async function runBatch<Item>(
  items: readonly Item[],
  progress: (at: number, of: number) => string,
  act: (item: Item) => Promise<Result | undefined>,
): Promise<Account<Item> | undefined> {
  const account: Account<Item> = { done: [], failed: [], left: [...items] }
  try {
    for (const [at, item] of items.entries()) {
      dialog.showPreloader(progress(at + 1, items.length))
      const result = await act(item)
      if (result === undefined) return undefined
      account.left.shift()
      if (result) account.failed.push({ item, why: result.why })
      else account.done.push(item)
      if (result?.lost) break
    }
    return account
  } finally {
    dialog.hidePreloader()
  }
}
