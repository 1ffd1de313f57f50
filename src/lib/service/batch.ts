import { alone } from '../one-at-a-time.ts'
import { dialog } from '../page/dialog.ts'
import { reasonFromService } from '../page/foreign.ts'
import { html } from '../page/html.ts'
import { t, type Words } from '../page/texts.ts'
import { toast } from '../page/toast.ts'
import type { Reply } from './service.ts'

export interface Account<Item> {
  done: Item[]
  failed: { item: Item; why: string; lost?: boolean }[]
  /** Not tried any more, since an answer was lost or nobody typed the supervisor's code. */
  left: Item[]
}

const unknown = () =>
  t(
    '沒有回應，可能已完成。請查看列表，如欠收據或標籤，請補印',
    'No answer: this may already be done. Please check the list, and print any receipt or label that is missing',
  )

/**
 * Does the same with each item, one after another, and shows how far it is. After a refusal it goes on. After a lost
 * answer it stops, since the next one would probably be lost too. Gives undefined if the login has ended, or if other
 * work covers the page.
 */
export const runBatch = <Item>(
  items: readonly Item[],
  progress: (at: number, of: number) => string,
  act: (item: Item) => Promise<Reply>,
): Promise<Account<Item> | undefined> =>
  alone(async () => {
    const account: Account<Item> = { done: [], failed: [], left: [...items] }
    try {
      for (const [at, item] of items.entries()) {
        dialog.showPreloader(progress(at + 1, items.length))
        const { ok, refused, lost, over, reason = '' } = await act(item)
        if (over) return undefined
        account.left.shift()
        if (ok) account.done.push(item)
        else account.failed.push({ item, lost, why: refused ? reason : unknown() })
        if (lost) break
      }
      return account
    } finally {
      dialog.hidePreloader()
    }
  })

/** Tells staff how a batch went, and names each order that failed. */
export function tellAccount<Item>(
  { done, failed, left }: Account<Item>,
  numberOf: (item: Item) => string,
  [zh, en]: Words,
): void {
  if (!failed.length) {
    toast.success(t(`${zh}: ${done.length} 張訂單`, `${en}: ${done.length}`), 3000)
    return
  }
  const several = done.length + failed.length + left.length > 1
  const account = [
    several && t(`${zh}: ${done.length} 張訂單`, `${en}: ${done.length}`),
    several && t(`請查看: ${failed.length}`, `Please check: ${failed.length}`),
    ...failed.map(({ item, why }) => html`${numberOf(item)}: ${reasonFromService(why.replace(/\s*\n\s*/g, ' / '))}`),
    left.length > 0 &&
      t(`其餘 ${left.length} 張未送出，仍然選取`, `The other ${left.length} were not sent and stay ticked`),
  ]
  dialog.alert(html`${account.filter(Boolean).map((line) => [line, html`<br>`])}`)
}
