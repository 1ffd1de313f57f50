const screen = document.documentElement.dataset.screen ?? ''

/** Where an earlier screen is at home, apart from the current one: its pages, and what it keeps on a device. */
export const place = {
  mark: `${screen}:`,
  pages: { index: screen, login: screen.replace('index', 'login') },
}
