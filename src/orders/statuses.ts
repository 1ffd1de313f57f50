import { type Html, html } from '../lib/html.ts'

/** What the letters mean, and the colour of their labels. */
type Letters = Record<string, readonly [text: string, colour: string]>

export const orderStatus: Letters = {
  A: ['處理中', 'grey'],
  B: ['已確認', 'blue'],
  C: ['已取消', 'red'],
  D: ['已完成', 'green'],
  X: ['已關閉', 'black'],
}

export const paymentStatus: Letters = {
  A: ['未付款', 'grey'],
  B: ['付款待確認', 'grey'],
  C: ['已付款', 'green'],
  D: ['已退款', 'red'],
  E: ['待退款', 'red'],
  P: ['部分付款', 'teal'],
  Z: ['', 'teal'],
  X: ['', 'pink'],
}

export const shipStatus: Letters = {
  A: ['備貨中', 'grey'],
  B: ['已發貨', 'blue'],
  C: ['已到達', 'blue'],
  D: ['已取貨', 'green'],
  E: ['已退貨', 'red'],
  F: ['準備發送', 'blue'],
  G: ['已投櫃', 'green'],
  H: ['可取貨', 'purple'],
}

export const nameOf = (letters: Letters, letter: string): string => letters[letter]?.[0] ?? ''

/** The service may have a text of its own for a letter. */
export const statusLabel = (letters: Letters, letter: string, text = nameOf(letters, letter)): Html =>
  html`<span class="label status ${letters[letter]?.[1] ?? 'grey'}">${text}</span>`
