import { all } from '../lib/page/page.ts'

const placeholder = 'nofoto.svg'
const showsPlaceholder = ({ src }: HTMLImageElement) => src === new URL(placeholder, document.baseURI).href

/** Loads the placeholder now, so that the browser still has it without a network. */
const cacheImage = (url: string): Promise<string> =>
  new Promise((loaded, failed) => {
    const picture = new Image()
    picture.onload = () => loaded(url)
    picture.onerror = () => failed(url)
    picture.src = url
  })

function useCachedImage(picture: HTMLImageElement, url: string): void {
  picture.src = url
}

export const cache_placeholder = (): Promise<unknown> => cacheImage(placeholder).catch(() => {})

/** Replaces all pictures by a placeholder while there is no network, or shows them again. */
export function show_placeholders(instead: boolean): void {
  for (const picture of all<HTMLImageElement>('img')) {
    if (!showsPlaceholder(picture)) picture.dataset.src = picture.src
    if (instead) useCachedImage(picture, placeholder)
    else if (picture.dataset.src) useCachedImage(picture, picture.dataset.src)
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
      useCachedImage(target, placeholder)
    },
    true,
  )
}
