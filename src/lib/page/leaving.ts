/** What is to be known about the end of this page: nothing may be lost by it, nor begun after it. */
export const page = {
  /** Set once the page is being left: what it would still begin has nobody to serve. */
  leaving: false,
  /** Until the service has answered. It may refuse this login already, and that is no news. */
  signingOut: false,
}

/** The pages of the running screen: an earlier one has its own, so that signing in and out stays inside it. */
export const pages = { index: 'index', login: 'login', tolvane: 'tolvane' }

/**
 * Goes to another page of the system, with no way back to a screen that was signed out. The query stays: it holds
 * what a trial run simulates.
 */
export function goTo(name: keyof typeof pages): void {
  page.leaving = true
  location.replace(`${pages[name]}.html${location.search}`)
}
