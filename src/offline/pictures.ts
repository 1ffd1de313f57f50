import { all } from '../lib/page/page.ts'

const placeholder = 'nofoto.svg'
const showsPlaceholder = ({ src }: HTMLImageElement) => src === new URL(placeholder, document.baseURI).href

/** Loads the placeholder while there is a network. The browser then has it later, too. */
export function cache_placeholder(): void {
  new Image().src = placeholder
}

/** Replaces all pictures by a placeholder while there is no network, or shows them again. */
export function show_placeholders(instead: boolean): void {
  for (const picture of all<HTMLImageElement>('img')) {
    if (!showsPlaceholder(picture)) picture.dataset.src = picture.src
    if (instead) picture.src = placeholder
    else if (picture.dataset.src) picture.src = picture.dataset.src
  }
}

/** Watches the page for pictures that are added while there is no network. */
export function watch_pictures(): void {
  document.addEventListener(
    'error',
    ({ target }) => {
      if (!(target instanceof HTMLImageElement) || !document.body.matches('.offline') || showsPlaceholder(target))
        return
      target.dataset.src = target.src
      target.src = placeholder
    },
    true,
  )
}
