import { pos } from '../pos.ts'
import type { Numeric } from '../sale/types.ts'
import { productLines } from './star/display.ts'
import { VelaStarprnt } from './star/printer.ts'

/** Shows a product on whatever small display faces the customer. */
export function show_on_customer_display(name: string, price: Numeric): void {
  if (pos.getplatform() === 'browser') pos.star_display(productLines(name, price, 'MOP').join(' '))
  else VelaStarprnt.showProductOnDisplay(name, price, 'MOP')
}
