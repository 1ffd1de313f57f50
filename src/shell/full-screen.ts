import { show } from '../lib/page/page.ts'
import type { Row } from '../pos.ts'

/** Some tablets know full screen only under its older names. */
const page = document as Document & { webkitFullscreenElement?: Element; webkitExitFullscreen?(): void }
const root = document.documentElement as HTMLElement & { webkitRequestFullscreen?(): void }

function openFullscreen(_: HTMLElement, tap: Event): unknown {
  tap.stopPropagation()
  return root.requestFullscreen ? root.requestFullscreen() : root.webkitRequestFullscreen?.()
}

function closeFullscreen(_: HTMLElement, tap: Event): unknown {
  tap.stopPropagation()
  return page.exitFullscreen ? page.exitFullscreen() : page.webkitExitFullscreen?.()
}

/** The buttons follow the screen, which the user may also leave with a key or a gesture. */
function show_fullscreen_buttons(): void {
  const full = !!(page.fullscreenElement ?? page.webkitFullscreenElement)
  show('.requestfullscreen', !full)
  show('.exitfullscreen', full)
}

export const fullScreenRows: Row[] = [
  ['click', '.requestfullscreen', openFullscreen],
  ['click', '.exitfullscreen', closeFullscreen],
  ['fullscreenchange webkitfullscreenchange', 'html', show_fullscreen_buttons],
]
