import { type Html, lines, put } from '../lib/page/html.ts'
import { all } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'

/** The colour of a message. A good one disappears after a while. */
type Mood = 'good' | 'bad' | ''

let later: ReturnType<typeof setTimeout> | undefined

/** Shows a message in all places for the terminal's messages. */
export function tell(text: string | Html, mood: Mood = ''): void {
  clearTimeout(later)
  for (const box of all('.macaupass_result')) {
    put(box, lines(text))
    box.dataset.mood = mood
  }
  const welcome = () => tell(t('歡迎使用「澳門通支付平台」', 'Welcome to the Macau Pass payment platform'))
  if (mood === 'good') later = setTimeout(welcome, 8000)
}
