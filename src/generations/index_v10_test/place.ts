/** Where this screen is at home, apart from the current one: its pages, and what it keeps on a device. */
export const place = {
  mark: 'index_v10_test:',
  pages: { index: 'index_v10_test', login: 'login_v10_test' },
}
