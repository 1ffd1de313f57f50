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

/** Keeps a page once all that it is made of is here: a newer version can't start without its own scripts and styles. */
async function keepPage(name: string): Promise<void> {
  const page = new DOMParser().parseFromString(await fetchPage(name, 'no-store'), 'text/html')
  const parts = page.querySelectorAll<HTMLScriptElement & HTMLLinkElement>('[src*="assets/"], [href*="assets/"]')
  const keep = (part: (typeof parts)[0]) =>
    keepPart(part.src || part.href, part.rel === 'stylesheet' ? 'style' : 'script', part.crossOrigin)
  await Promise.all(Array.from(parts, keep))
  await fetchPage(name, 'no-cache')
}

/**
 * Browsers keep the pages for a day, and open them without a network until then. This has them keep the newest ones for another
 * day. Gives false if they don't come.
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

/** Loads this page anew. A reload would always want the network; for the same address, the kept page is enough. */
export const openAgain = (): void => location.replace(location.pathname + location.search)
