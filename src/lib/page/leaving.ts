/** Whether this page is about to end, and what it may still do. */
export const page = {
  /** Another page is loading. This one starts nothing new, and tells staff of no more failures. */
  leaving: false,
  /** Another tab sells now. This one only finishes what it has begun, and asks staff nothing more. */
  isTakenOver: false,
  /** The browser's storage holds newer data than this page, which must not replace it. */
  storesNothing: false,
  /** The service was asked to end this login. If it refuses the login meanwhile, staff needn't know. */
  signingOut: false,
  /** Signing out got no answer. If the service refuses this login later, staff were signed out after all. */
  mayBeSignedOut: false,
}

/** The pages' file names, which older sales screens and the customers' pages replace with their own. */
export const pages = { index: 'index', login: 'login', tolvane: 'tolvane', display: 'index_c' }

/**
 * Opens another page of the system in place of this one: the browser's back button must not lead to a screen that was
 * signed out. The query stays, since it says which devices a trial run simulates.
 */
export function goTo(name: keyof typeof pages): void {
  page.leaving = true
  location.replace(`${pages[name]}.html${location.search}`)
}
