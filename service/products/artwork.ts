/**
 * Draws a logo and three square banners as SVG text. Small functions each return a fragment, a
 * banner joins its fragments, and `artwork` finds the banner by name and wraps it in an `svg`
 * element of 1600 by 1600. Later fragments cover earlier ones, so the ground comes first and the
 * words last. Shapes come from fixed numbers and sines, with no chance in them, so a name gives
 * the same picture each time.
 */
type Point = readonly [x: number, y: number]

/**
 * Each result starts with its own `M`, so several can be joined into one `d` without a line
 * between them.
 */
const path = (points: readonly Point[]) => `M${points.map(([x, y]) => `${Math.round(x)} ${Math.round(y)}`).join('L')}`

/** A line of hills across the picture, and the rows of tea on them. */
function hills(y: number, height: number, phase: number, colour: string, rows = 0): string {
  // Two waves of different length keep the ridge from looking regular. y grows downwards, so
  // subtracting lifts it, by at most 1.45 times `height`.
  const at = (x: number) => y - height * (Math.sin(x / 310 + phase) + 0.45 * Math.sin(x / 137 + 2.3 * phase))
  // 65 points at steps of 25 run from 0 to 1600, the full width.
  const xs = Array.from({ length: 65 }, (_, i) => i * 25)
  const ridge = xs.map((x): Point => [x, at(x)])
  // The rows follow the ridge at 26, 58, 94, 134 and so on below it. The gaps widen downwards, as
  // if nearer, and the wobble of 6 is too small to make rows cross.
  const terraces = Array.from({ length: rows }, (_, i) =>
    path(xs.map((x) => [x, at(x) + 26 + i * 30 + i * i * 2 + 6 * Math.sin(x / 90 + i)])),
  )
  // The ridge is closed along the bottom edge, so a hill hides what was drawn lower down before
  // it. With no rows, the second path is empty and draws nothing.
  return `<path fill="${colour}" d="${path(ridge)}L1600 1600L0 1600z"/>
    <path d="${terraces.join('')}" fill="none" stroke="#dcebc9" stroke-opacity=".28" stroke-width="5" stroke-linecap="round"/>`
}

/** A twig with leaves on both sides of it. */
function twig(x: number, y: number, turn: number, colour: string): string {
  // The leaf starts at 0 0, so scaling and turning leave its base on the twig.
  const leaf = 'M0 0C34-46 98-58 150-24 104 22 40 28 0 0z'
  // Transforms work from right to left: scale, turn, then move. Leaves sit 86 apart, turn to
  // either side by turns and shrink from 1 to 0.64.
  const leaves = [0, 1, 2, 3, 4].map(
    (i) =>
      `<path d="${leaf}" transform="translate(${i * 86} ${i * 6})rotate(${i % 2 ? 38 : -42})scale(${1 - i * 0.09})"/>`,
  )
  // `turn` is in degrees, clockwise around the start. A twig from x 1640 turned by 152 therefore
  // grows from beyond the right edge back into the picture.
  return `<g transform="translate(${x} ${y})rotate(${turn})" fill="${colour}"><path d="M-60-8C120 6 260 20 400 22" fill="none" stroke="${colour}" stroke-width="7" stroke-linecap="round"/>${leaves.join('')}<path d="${leaf}" transform="translate(400 22)scale(.75)"/></g>`
}

/**
 * x and y are the foot of the left strand, which rises 226; the right one starts 52 further and
 * rises 174.
 */
const steam = (x: number, y: number, colour: string) =>
  `<path d="M${x} ${y}c-34-44 34-74 0-122s22-66 8-104M${x + 52} ${y}c-26-36 28-58 0-96s18-50 6-78" fill="none" stroke="${colour}" stroke-width="9" stroke-linecap="round" stroke-opacity=".55"/>`

/**
 * x and y are the middle of the rim, and the foot ends 154 below.
 */
const cup = (x: number, y: number, colour: string, rim: string) =>
  `<g transform="translate(${x} ${y})"><path fill="${colour}" d="M-95 0h190c0 92-42 142-95 142S-95 92-95 0z"/><path fill="${colour}" d="M-42 134h84v20h-84z"/><ellipse rx="95" ry="17" fill="${rim}"/></g>`

/**
 * The handle and spout come before the body, which covers their ends. Like the cup, the pot ends
 * 154 below y, so both can share a table.
 */
const pot = (x: number, y: number, colour: string, light: string) =>
  `<g transform="translate(${x} ${y})"><path d="M150-60c110-40 150 120 10 130" fill="none" stroke="${colour}" stroke-width="26"/>
    <path fill="${colour}" d="M-130-10c-70-6-86-84-140-96l-14 26c40 22 50 120 150 150z"/>
    <path fill="${colour}" d="M-170 20c0-96 76-140 170-140s170 44 170 140-62 134-170 134S-170 116-170 20zM-96-112C-80-150 80-150 96-112z"/>
    <circle cy="-154" r="20" fill="${colour}"/><path d="M-124-20c10-42 44-62 84-68" fill="none" stroke="${light}" stroke-width="12" stroke-linecap="round" stroke-opacity=".4"/></g>`

/** What a banner says stands in its middle, which stays in sight however the picture is cut. */
const words = (zh: string, en: string, colour: string, y = 790) =>
  `<g fill="${colour}" text-anchor="middle"><text x="800" y="${y}" font-size="128" letter-spacing="22" font-family="'Noto Serif TC','Noto Serif CJK TC','Songti TC',serif" font-weight="600">${zh}</text><text x="800" y="${y + 82}" font-size="42" letter-spacing="5" font-family="Georgia,'Noto Serif',serif">${en}</text></g>`

/**
 * The fill finds the gradient by its id, so a picture can have one ground only.
 */
const ground = (from: string, to: string) =>
  `<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs><path fill="url(#g)" d="M0 0h1600v1600H0z"/>`

/**
 * Multiplying and taking the remainder scatters the drops, yet repeatably: drop 5 starts at 345
 * 1165.
 */
const rain = Array.from({ length: 70 }, (_, i) => `M${(i * 397) % 1640} ${(i * 233) % 1560}l-14 62`).join('')

const banners = {
  // Hills go from far to near, lower and darker each time. The highest ridge stays below 940,
  // clear of the words, whose second line is at 872.
  spring: () =>
    ground('#f4f1e2', '#cfe2cf') +
    '<circle cx="1130" cy="400" r="140" fill="#f3cf8e" fill-opacity=".75"/>' +
    hills(1010, 46, 0.4, '#bcd6be') +
    hills(1090, 60, 2.2, '#8fbb98') +
    hills(1200, 58, 4.1, '#4f9070', 5) +
    hills(1370, 64, 5.6, '#1d664b', 9) +
    words('春茶到店', 'The first tea of spring is here', '#14382b'),
  // Moving by 160 266 and scaling by 0.8 shrinks the tea set around the point 800 1330, the middle
  // of the table's edge, so it still stands on the table.
  gifts: () =>
    ground('#f6ead6', '#e9cda6') +
    '<circle cx="800" cy="800" r="470" fill="#fbf5e8"/>' +
    twig(-40, 210, 24, '#5f8b62') +
    twig(1640, 300, 152, '#7ea27c') +
    '<path fill="#c9986a" d="M0 1330h1600v270H0z"/><path fill="#b98457" d="M0 1330h1600v14H0z"/>' +
    '<g transform="translate(160 266)scale(.8)">' +
    pot(640, 1180, '#a9492f', '#fff') +
    cup(970, 1178, '#f7f0e2', '#c58a3d') +
    cup(1195, 1178, '#f7f0e2', '#c58a3d') +
    steam(945, 1130, '#c9a57a') +
    '</g>' +
    words('一份心意', 'A gift, wrapped for you', '#5b2a1a', 770),
  rain: () =>
    ground('#123f31', '#07231a') +
    '<circle cx="800" cy="760" r="400" fill="#1d5a46"/><circle cx="800" cy="760" r="400" fill="none" stroke="#e5d8a8" stroke-opacity=".5" stroke-width="3"/>' +
    `<path d="${rain}" stroke="#cfe6d6" stroke-opacity=".2" stroke-width="4" stroke-linecap="round"/>` +
    twig(-30, 1180, -28, '#2f7a5c') +
    twig(1630, 260, 160, '#2f7a5c') +
    cup(800, 1240, '#efe6cf', '#8a5a1f') +
    steam(780, 1190, '#efe6cf') +
    words('雨前', 'Picked before the rain', '#f3ecd3', 775),
}

const leaf =
  '<path d="M5 19C4 10 10 4 20 4c0 10-6 16-15 15zM5 19l8-8" fill="none" stroke="#fff" stroke-width="1.6" stroke-linecap="round" stroke-linejoin="round"/>'

/**
 * The leaf spans about 4 to 20, so a view from -4 to 28 keeps it centred with a wide margin.
 */
const logo = `<svg xmlns="http://www.w3.org/2000/svg" width="240" height="240" viewBox="-4 -4 32 32"><rect x="-4" y="-4" width="32" height="32" rx="8" fill="#0b6b4d"/>${leaf}</svg>`

/** The logo or a banner; undefined for other names. */
export function artwork(name: string): string | undefined {
  if (name === 'logo') return logo
  // Only the banners' own names count. A plain lookup would also find inherited ones, such as
  // 'toString', and call them.
  if (!Object.hasOwn(banners, name)) return undefined
  const draw = banners[name as keyof typeof banners]
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1600" height="1600" viewBox="0 0 1600 1600">${draw()}</svg>`
}
