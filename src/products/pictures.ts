import { settings } from '../installation.ts'

/** Where a product's picture lies. All show it from the same address, so that it is loaded once. */
export const itemPicture = (file?: string): string =>
  file && !['null', '""'].includes(file)
    ? `${settings.path_img}items/${file}?tr=w-800,h-800,dpr-2,cm-pad_resize,bg-f1f1f1`
    : 'nofoto.svg'
