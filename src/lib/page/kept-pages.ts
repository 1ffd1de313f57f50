import { settings } from '../../installation.ts'
import { within } from '../wait.ts'
import { pages } from './leaving.ts'

/** Has the browser load a script or a style as the pages do, and keep it. */
function keepPart(href: string, as = 'script', crossOrigin: string | null = 'anonymous'): Promise<unknown> {
  const link = Object.assign(document.createElement('link'), { rel: 'preload', as, crossOrigin, href })
  const loaded = new Promise((done, fail) => Object.assign(link, { onload: done, onerror: fail }))
  document.head.append(link)
  return loaded.finally(() => link.remove())
}

async function fetchPage(name: string, cache: RequestCache): Promise<string> {
  const answer = await fetch(`${name}.html${location.search}`, { cache })
  if (!answer.ok) throw new Error(`${name}: ${answer.status}`)
  return answer.text()
}

/** Keeps the newest version of a page, after the scripts and styles that it needs to start. */
async function keepPage(name: string): Promise<void> {
  const page = new DOMParser().parseFromString(await fetchPage(name, 'no-store'), 'text/html')
  const parts = page.querySelectorAll<HTMLScriptElement & HTMLLinkElement>('[src*="assets/"], [href*="assets/"]')
  const keep = (part: (typeof parts)[0]) =>
    keepPart(part.src || part.href, part.rel === 'stylesheet' ? 'style' : 'script', part.crossOrigin)
  await Promise.all(Array.from(parts, keep))
  await fetchPage(name, 'no-cache')
}

/**
 * Browsers keep the pages for a day, so that they open without a network. This loads the newest ones for another day, and
 * gives false if it fails.
 */
export async function renewPages(): Promise<boolean> {
  // The app may have the pages as files of its own, which can't be fetched, and are always there.
  if (!location.protocol.startsWith('http')) return true
  try {
    await within(15_000, Promise.all([pages.login, pages.index].map(keepPage)), 'No page came')
    return true
  } catch (error) {
    console.info('The pages are not renewed', error)
    return false
  }
}

function keepAll(): void {
  renewPages()
  if (settings.print_manager) keepPart(settings.print_manager).catch(console.info)
}

/** Renews the pages each hour: also a till that has been open for a week can then load them without a network. */
export function keepPages(): void {
  keepAll()
  setInterval(keepAll, 60 * 60 * 1000)
}

/** Loads this page anew, from the browser's copy if it has one. `location.reload()` would always need the network. */
export const openAgain = (): void => location.replace(location.pathname + location.search)
