import { all } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'

/** How the language is switched: the elements, their property with the text, and the attribute that keeps both texts. */
const switched = [
  ['.clang_text', 'textContent', 'data-lang'],
  ['.placeholder_clang_text', 'placeholder', 'data-lang'],
  ['[data-title]', 'title', 'data-title'],
] as const

/**
 * Shows all texts of the page in the chosen language. Texts that `both` has written since the page was loaded are in that
 * language already, unless staff have just changed it.
 */
export function change_clang_active(): void {
  const language = store.get('clang')
  const lang = language ? 'en' : 'zh-Hant'
  // Written again, even the same value makes the browser work out the styles of the whole page anew.
  if (document.documentElement.lang !== lang) document.documentElement.lang = lang
  for (const [selector, property, attribute] of switched) {
    for (const element of all<HTMLInputElement>(selector)) {
      const text = element.getAttribute(attribute + language)
      // If other elements were written into this one, its text would replace them.
      if (text === null || (selector === '.clang_text' && element.firstElementChild)) continue
      if (element[property] !== text) element[property] = text
      if (property === 'title' && element.getAttribute('aria-label') !== text) element.setAttribute('aria-label', text)
    }
  }
}
