/** Where this screen is at home, apart from the current one: its pages, and what it keeps on a device. */
export const place = {
  mark: 'index_v11:',
  pages: { index: 'index_v11', login: 'login_v11' },
}
