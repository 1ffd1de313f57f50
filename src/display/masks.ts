/**
 * Hides most of a phone number or of a long email address: its owner still recognises it. The till masks what a display is to
 * show, since outsiders might listen. A display masks once more, since older tills don't; a text that is masked already stays
 * the same. The oldest screens have the member's name in brackets behind the phone.
 */
export const maskPhone = (phone: string, shown = 4): string =>
  phone && `****${phone.replace(/ \(.*|\*{4}/g, '').slice(-shown)}`
export const maskEmail = (email: string): string => email && `${email.slice(0, 3)}***${email.slice(-8)}`
