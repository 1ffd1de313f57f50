import { artwork } from './artwork.ts'

/** The strokes of each thing that a picture can show, on a 24 by 24 grid. */
const drawings: Record<string, string> = {
  cup: 'M5 8h12v6a5 5 0 0 1-5 5h-2a5 5 0 0 1-5-5zM17 9h2a2.5 2.5 0 0 1 0 5h-2M8 3v2M11 2.5V5M14 3v2',
  pot: 'M6 9h10v5a5 5 0 0 1-10 0zM9 9a2 2 0 0 1 4 0M11 7V5.5M16 10l4-2-2.500 6H16M6 10a2.500 2.500 0 0 0 0 5',
  jar: 'M7 3h10v3H7zM6 9a3 3 0 0 1 2-3h8a3 3 0 0 1 2 3v9a3 3 0 0 1-3 3H9a3 3 0 0 1-3-3zM6 12h12M6 16h12',
  bag: 'M6 8h12l1 13H5zM9 8V6a3 3 0 0 1 6 0v2',
  box: 'M3 8l9-5 9 5v9l-9 5-9-5zM3 8l9 5 9-5M12 13v9',
  leaf: 'M5 19C4 10 10 4 20 4c0 10-6 16-15 15zM5 19l8-8',
  cookie: 'M12 3a9 9 0 1 0 9 9 4 4 0 0 1-5-4 4 4 0 0 1-4-5zM8.5 10v.01M9 15v.01M14 14v.01',
  bottle: 'M10 2h4v4l2 3v11a2 2 0 0 1-2 2h-4a2 2 0 0 1-2-2V9l2-3zM8 13h8',
  gift: 'M4 9h16v4H4zM6 13h12v8H6zM12 9v12M12 9C9 9 7 8 7 6s3-3 5 3c2-6 5-5 5-3s-2 3-5 3',
  card: 'M3 6h18v12H3zM3 10h18M6 15h4',
}

/** The colours of a picture: its ground, and the thing on it. */
const colours = [
  ['#e9efe0', '#8db06a'],
  ['#dfeee4', '#4f9e7c'],
  ['#e8eed9', '#a3b552'],
  ['#eee6f2', '#a684bd'],
  ['#e2eee9', '#68a99a'],
  ['#e0ecef', '#6fa3b5'],
  ['#f2e6cf', '#d19a45'],
  ['#f3e2e2', '#cf7f78'],
] as const

/** Draws a picture from its name: `items/cup-2.svg` is a cup on the third ground. */
export function picture(name: string): string {
  const drawn = artwork(name.replace(/^.*\/|\.\w+$/g, ''))
  if (drawn) return drawn
  const [, kind = '', ground = '0'] = /([a-z]+)(?:-(\d+))?\.\w+$/.exec(name) ?? []
  const strokes = drawings[kind] ?? drawings.leaf
  const [paper, body] = colours[Number(ground) % colours.length]!
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-9 -9 42 42"><path fill="${paper}" d="M-9-9h42v42H-9z"/><circle cx="12" cy="12" r="16" fill="#fff" fill-opacity=".5"/><path d="${strokes}" fill="${body}" fill-opacity=".75" stroke="#1b211e" stroke-width=".9" stroke-linecap="round" stroke-linejoin="round"/></svg>`
}
