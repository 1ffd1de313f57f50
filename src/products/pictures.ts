import { settings } from '../installation.ts'
import { present } from '../lib/lists.ts'

/** The address of a product's picture. It is the same everywhere, so that the browser loads it once. */
export const itemPicture = (file?: string): string =>
  present(file) ? `${settings.path_img}items/${file}?tr=w-800,h-800,dpr-2,cm-pad_resize,bg-f1f1f1` : 'nofoto.svg'
