import { type Html, lines, put } from '../lib/page/html.ts'
import { all } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'

/** How something ended. What is over makes room again after a while. */
type Mood = 'good' | 'bad' | ''

let later: ReturnType<typeof setTimeout> | undefined

/** Says something in every place where the terminal speaks. */
export function tell(text: string | Html, mood: Mood = ''): void {
  clearTimeout(later)
  for (const box of all('.macaupass_result')) {
    put(box, lines(text))
    box.dataset.mood = mood
  }
  const welcome = () => tell(t('歡迎使用「澳門通支付平台」', 'Welcome to the Macau Pass payment platform'))
  if (mood === 'good') later = setTimeout(welcome, 8000)
}
