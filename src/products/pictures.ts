import { settings } from '../installation.ts'
import { present } from '../lib/lists.ts'

/**
 * The address of a product's picture. Beside the product's tile, use the same size as there: then the browser loads it once.
 */
export const itemPicture = (file: string | undefined, size = 800): string =>
  present(file)
    ? `${settings.path_img}items/${file}?tr=w-${size},h-${size},dpr-2,cm-pad_resize,bg-f1f1f1`
    : 'nofoto.svg'
