/** A code or phone as the service knows it. People type and paste it in groups, and input methods write wide digits. */
export const plainCode = (text: string): string => text.normalize('NFKC').replace(/\s/g, '')
