import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'
import { settings } from '../src/installation.ts'

/**
 * Composes the pages from the markup that lies beside each feature. What a fragment may hold besides HTML:
 *
 *   {{src/settings/settings.html}}   another fragment
 *   {設置|Settings}               a text in both languages; alone in its element, the element itself carries them
 *   placeholder="{電話|Phone}"    the same for a placeholder, and for a title (which then also names a button)
 *   {#bag}                        an icon of src/lib/page/icons.svg
 *   <close />                     the × in a dialog's heading
 *   <pair id="newsku" … />        a field for the on-screen keypads and its twin `newskus` for the device's keyboard:
 *                                 the keyboard mode shows one of the two, and both get the other attributes
 */
export function compose(markup: string, read: (file: string) => string): string {
  const whole = markup.replace(/\{\{\s*([\w./-]+)\s*\}\}/g, (_, file) => compose(read(file), read))
  const text = String.raw`\{([^{}|]*)\|([^{}|]*)\}`
  const languages = (zh: string, en: string) => `data-lang="${zh}" data-lang_en="${en}"`
  const marked = (attributes: string, name: string) =>
    /\sclass="/.test(attributes) ? attributes.replace(/\sclass="/, ` class="${name} `) : `${attributes} class="${name}"`
  return (
    whole
      .replaceAll('<close />', '<button class="bare" data-close title="{關閉|Close}">{#close}</button>')
      .replace(
        /<pair id="(\w+)"([^<>]*?) \/>/g,
        (_, id, attributes) =>
          `<input id="${id}" readonly${marked(attributes, 'form-control nokeyboard')}>` +
          `<input id="${id}s"${marked(attributes, 'form-control hadkeyboard')}>`,
      )
      .replace(
        new RegExp(`<(\\w+)([^<>]*?) placeholder="${text}"([^<>]*)>`, 'g'),
        (_, tag, before, zh, en, after) =>
          `<${tag}${marked(before + after, 'placeholder_clang_text')} placeholder="${zh}" ${languages(zh, en)}>`,
      )
      .replace(
        new RegExp(` title="${text}"`, 'g'),
        (_, zh, en) => ` title="${zh}" aria-label="${zh}" data-title="${zh}" data-title_en="${en}"`,
      )
      .replace(
        new RegExp(`<(\\w+)([^<>]*)>${text}(?=</\\1>)`, 'g'),
        (_, tag, attributes, zh, en) => `<${tag}${marked(attributes, 'clang_text')} ${languages(zh, en)}>${zh}`,
      )
      .replace(new RegExp(text, 'g'), (_, zh, en) => `<span class="clang_text" ${languages(zh, en)}>${zh}</span>`)
      // After a reload, Firefox would fill fields with what they held before. In hidden fields, that can be old settings.
      .replace(/<(input|select|textarea)\b(?![^<>]*\sautocomplete=)/g, '<$1 autocomplete="off"')
      .replace(/\{#([\w-]+)\}/g, '<svg class="icon" aria-hidden="true"><use href="#i-$1"></use></svg>')
  )
}

/**
 * What a page may load and reach. Printers, the realtime link and the print manager may have any address that is secure or
 * on this device. Pictures come from where the settings say, or from a merchant's own address on the main site.
 */
function policy(): string {
  const { path_img, path_payment, path_sms_photo, memberCardPicture, memberPassPicture, mainDomain } = settings
  const hosts = [path_img, path_payment, path_sms_photo, memberCardPicture, memberPassPicture].map(
    (address) => /^https?:\/\/[^/]+/.exec(address)?.[0],
  )
  const pictures = new Set(["'self'", 'data:', ...hosts, mainDomain && `https://*.${mainDomain}`])
  const here = ['http', 'ws'].flatMap((protocol) => [`${protocol}://localhost:*`, `${protocol}://127.0.0.1:*`])
  return [
    "script-src 'self'",
    "object-src 'none'",
    "base-uri 'none'",
    "form-action 'none'",
    `img-src ${[...pictures].filter(Boolean).join(' ')}`,
    `connect-src 'self' https: wss: ${here.join(' ')}`,
  ].join('; ')
}

export const fragments = (): Plugin => ({
  name: 'fragments',
  transformIndexHtml: {
    order: 'pre',
    handler: (markup) =>
      compose(markup, (file) => readFileSync(file, 'utf8')).replace(
        '<!-- content policy -->',
        `<meta http-equiv="Content-Security-Policy" content="${policy()}">`,
      ),
  },
})
