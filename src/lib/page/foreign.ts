import purifier from 'dompurify'
import { Html } from './html.ts'

/** What the service may use in its markup. An earlier screen, whose service uses more, adds to it. */
export const allowed = {
  ALLOWED_TAGS: [
    ...['a', 'b', 'br', 'button', 'c', 'div', 'em', 'font', 'h3', 'h4', 'hr', 'i', 'img', 'li', 'ol', 'p', 's'],
    ...['option', 'select', 'small', 'span', 'strong', 'table', 'tbody', 'td', 'th', 'thead', 'tr', 'u', 'ul'],
  ],
  ALLOWED_ATTR: ['alt', 'class', 'colspan', 'hidden', 'href', 'id', 'rowspan', 'selected', 'src', 'title', 'value'],
}

/** Markup that the service composed. What isn't on the list, scripts and styles above all, is left out. */
export const fromService = (markup: unknown): Html => new Html(purifier.sanitize(String(markup ?? ''), allowed))

/**
 * Why the service refused something. It marks some of these texts up, and breaks the lines of others. (They stand in an
 * element because happy-dom loses a text that comes first.)
 */
export const reasonFromService = (text: string): Html => fromService(`<span>${text.replace(/\r\n|\n/g, '<br>')}</span>`)
