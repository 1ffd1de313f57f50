import { within } from '../wait.ts'
import { page, pages } from './leaving.ts'

/** Has the browser keep what a page is made of. It may be a newer version, whose parts this one doesn't have. */
function keepParts(markup: string): void {
  const parts = new DOMParser().parseFromString(markup, 'text/html').querySelectorAll('link, script')
  for (const part of parts) {
    const address = part.getAttribute('src') ?? part.getAttribute('href')
    if (!address?.includes('assets/') || document.querySelector(`[src="${address}"], [href="${address}"]`)) continue
    const as = part.matches('[rel=stylesheet]') ? 'style' : 'script'
    const { crossOrigin } = part as HTMLScriptElement
    document.head.append(
      Object.assign(document.createElement('link'), { rel: 'preload', as, crossOrigin, href: address }),
    )
  }
}

async function keepPage(name: string): Promise<void> {
  const answer = await fetch(`${name}.html${location.search}`, { cache: 'no-cache' })
  if (!answer.ok) throw new Error(`${name}: ${answer.status}`)
  keepParts(await answer.text())
}

/**
 * Browsers keep the pages for a day, and open them without a network until then. This has them keep the newest ones for another
 * day. Gives false if they don't come.
 */
export async function renewPages(): Promise<boolean> {
  // An app may show them from its own files, which can't be fetched, and are always there.
  if (!location.protocol.startsWith('http')) return true
  try {
    await within(15_000, Promise.all([pages.login, pages.index].map(keepPage)), 'No page came')
    return true
  } catch (error) {
    console.info('The pages are not renewed', error)
    return false
  }
}

/** Whoever had a page open with a network in the last day can open it without, though it may have been open for a week. */
export function keepPages(): void {
  renewPages()
  setInterval(renewPages, 60 * 60 * 1000)
}

/** Loads this page anew. A reload would always want the network; for the same address, the kept page is enough. */
export function openAgain(): void {
  page.leaving = true
  location.replace(location.pathname + location.search)
}
