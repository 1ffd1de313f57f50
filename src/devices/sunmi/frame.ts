/**
 * The receipts carry commands for other printers: line positions (ESC l 2, ESC l 0) and the end of bold print (ESC F).
 * This printer would print their letters.
 */
export const cleanForSunmi = (receipt: string): string =>
  ['\x1bl\x02', '\x1bl\x00', '\x1bF'].reduce((text, command) => text.split(command).join(''), receipt)

/** Dividing lines are made for wider paper. */
export const shortenDashes = (receipt: string): string =>
  receipt.replace(/[-－]{20,}/g, (dashes) => dashes.slice(0, Math.max(10, Math.floor(dashes.length / 2))))

/** `begin` resets the printer. `chinese` makes it read Chinese as Big5. */
export const begin = '\x1b@'
export const chinese = '\x1c&\x1cC\x01'
const centred = '\x1ba\x01'
const cut = '\x1dV\x00'

/** A whole receipt as the printer takes it. */
export const sunmiFrame = (receipt: string): string =>
  begin + centred + chinese + shortenDashes(cleanForSunmi(receipt)) + cut
