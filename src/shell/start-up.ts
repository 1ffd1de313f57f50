import { fullDay, fullTime } from '../lib/dates.ts'
import { setText } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'

/** When this page was built, for those who help by telephone. */
export function show_version(): void {
  const built = new Date(document.lastModified)
  const [year, month, day] = fullDay(built).split('-')
  setText('#app_version', `Ver:10-${year}.${month}${day} ${fullTime(built)}`)
}

export function show_staff(): void {
  setText('.staffemail', store.get('my_email'))
}
