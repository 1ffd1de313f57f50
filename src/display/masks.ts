/**
 * What a customer recognises as their own, and others in the shop can't read. The till masks before it sends, since anybody
 * with the key can listen; a display masks what older tills send. To do it twice changes nothing.
 */
export const maskPhone = (phone: string, shown = 4): string => phone && `****${phone.replace('****', '').slice(-shown)}`
export const maskEmail = (email: string): string => email && `${email.slice(0, 3)}***${email.slice(-8)}`
