import { page } from '../lib/page/leaving.ts'
import { screen, store } from '../lib/store/store.ts'
import { signedIn } from '../sign-in/profile.ts'

/** A merchant's own page isn't ours: it reads the sign-in under plain names, and the ways to pay as one text. */
function handOver(): void {
  for (const storage of [localStorage, sessionStorage])
    for (const key of signedIn) {
      const text = storage.getItem(screen.mark + key)
      if (text !== null) storage.setItem(key, text)
    }
  localStorage.setItem('payout_way', Object.keys(store.get('payout_way')).join())
  localStorage.setItem('mygoeasy', store.get('store_name') + store.get('my_id'))
}

/** Some merchants sell on a page of their own. `pages` has its address by `store_id`. */
export const leaveForOwnPage = (pages: Record<string, string>) => (): void => {
  const own = pages[store.get('store_id')]
  if (!own) return
  handOver()
  page.leaving = true
  location.replace(own)
}
