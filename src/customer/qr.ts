/*
 * Draws a text as an SVG QR code, dark squares on white.
 */
import { encode } from 'uqr'
import { type Html, html } from '../lib/page/html.ts'

/** A code for the customer's phone to scan. */
export function qrCode(text: string): Html {
  const { data, size } = encode(text, { border: 2 })
  // A dark cell at column 3 of row 2 becomes `M3 2h1v1h-1z`, one unit square.
  const dots = data.flatMap((row, y) => row.flatMap((dark, x) => (dark ? `M${x} ${y}h1v1h-1z` : [])))
  return html`<svg class="qr" viewBox="0 0 ${size} ${size}" role="img" aria-label="${text}" shape-rendering="crispEdges"><path fill="#fff" d="M0 0h${size}v${size}H0z"/><path d="${dots.join('')}"/></svg>`
}
