import { all, el } from '../lib/page/page.ts'
import type { Row } from '../pos.ts'

/** The buttons that sell a product or show a category. */
const shown = '#products > :not([hidden])'
const tiles = () => all(`${shown} .tiles > button, ${shown} .card > :first-child`)

function tilesInRow(tile: Element): number {
  const all = [...tile.closest('.tiles')!.children] as HTMLElement[]
  return all.filter(({ offsetTop }) => offsetTop === all[0]!.offsetTop).length
}

/** How many tiles an arrow key moves on. */
const steps: Record<string, (tile: Element) => number> = {
  ArrowLeft: () => -1,
  ArrowRight: () => 1,
  ArrowUp: (tile) => -tilesInRow(tile),
  ArrowDown: tilesInRow,
}

function move(_: HTMLElement, event: Event): void {
  const { key, target } = event as KeyboardEvent
  const step = steps[key]
  if (!step) return
  event.preventDefault()
  const found = tiles()
  const tile = (target as Element).closest('.card, .tiles > button')!
  const at = found.findIndex((one) => tile.contains(one)) + step(tile)
  if (at < 0) el('search_input').focus()
  else found[at]?.focus()
}

export const toFirstTile = (): void => tiles()[0]?.focus()

function enter(_: HTMLElement, event: Event): void {
  if ((event as KeyboardEvent).key !== 'ArrowDown') return
  event.preventDefault()
  toFirstTile()
}

/** Arrow keys move from the search field to the tiles, and from tile to tile. */
export const arrowsRows: Row[] = [
  ['keydown', '#search_input', enter],
  ['keydown', '.tiles', move],
]
