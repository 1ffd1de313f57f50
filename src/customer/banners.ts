import { html, put } from '../lib/page/html.ts'
import { all, el, setText } from '../lib/page/page.ts'
import { merchant } from './merchant.ts'

const gap = 10
const calm = { duration: 1400, easing: 'cubic-bezier(0.6, 0, 0.2, 1)' }

/** Moves the first picture out of sight, and then behind the last. */
async function advance(track: HTMLElement): Promise<void> {
  const first = track.firstElementChild!
  const still = matchMedia('(prefers-reduced-motion: reduce)').matches
  const away = `translateX(${-first.getBoundingClientRect().width - gap}px)`
  await track.animate([{ transform: 'none' }, { transform: away }], still ? 0 : calm).finished
  track.append(first)
}

/** Shows the shop's own pictures, some at a time, one after another. While a mouse rests on them, they stay. */
export function showBanners(atOnce: number, every: number): void {
  const track = el<HTMLElement>('pos_banner')
  const { banners } = merchant()
  put(track, html`${banners.map((file) => html`<img class="swimg" src="${file}" alt="">`)}`)
  track.style.setProperty('--at-once', String(Math.min(atOnce, banners.length)))
  if (banners.length <= atOnce) return
  setInterval(() => {
    if (!track.matches(':hover') || matchMedia('(hover: none)').matches) advance(track)
  }, every)
}

/** Tells staff, in their menu, how large a banner picture should be. */
export function showBannerSize(): void {
  const { width, height } = el('checkout').getBoundingClientRect()
  setText('.banner_size', `${Math.trunc(2 * width)}px × ${Math.trunc(2 * height)}px`)
  for (const banner of all('.swimg')) banner.style.maxHeight = `${innerHeight}px`
}
