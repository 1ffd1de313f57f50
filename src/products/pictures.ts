import { settings } from '../installation.ts'
import { present } from '../lib/lists.ts'

/** Where a product's picture lies. All show it from the same address, so that it is loaded once. */
export const itemPicture = (file?: string): string =>
  present(file) ? `${settings.path_img}items/${file}?tr=w-800,h-800,dpr-2,cm-pad_resize,bg-f1f1f1` : 'nofoto.svg'
