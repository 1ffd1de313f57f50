/*
 * Tests boxes of two kinds. While `window.confirm` is mocked, questions go to it, and the tests
 * read its arguments and set its answer. Once the mocks are restored, boxes are drawn into the
 * page, where the tests find them by class, click their buttons and check the focus.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { dialog } from './dialog.ts'
import { html, put } from './html.ts'

/**
 * `textContent` tells text from markup: a tag that was escaped shows up here as its characters.
 */
const shown = (selector: string) => [...document.querySelectorAll(selector)].map(({ textContent }) => textContent)

describe('a native box', () => {
  it.each([
    ['title over text', ['Sold out', 'Notice'], 'Notice\n\nSold out'],
    ['a text alone', ['Sold out', () => {}], 'Sold out'],
    ['a text that the service left out', [null, 'error'], 'error\n\n'],
    ["other people's text as it is", ['Tea <b>&amp;</b><br>cups'], 'Tea <b>&amp;</b>\ncups'],
    ['our own markup as text', [html`<p>Pay <b>${'<5>'}</b></p>or<br>not`], 'Pay <5>\n\nor\nnot'],
  ])('shows %s', (_, message, expected) => {
    dialog.confirm(...(message as [string]))
    expect(window.confirm).toHaveBeenCalledWith(expected)
  })

  it('answers a question and calls back', () => {
    const [ok, cancel] = [vi.fn(), vi.fn()]
    // The native box blocks until it is answered, so the answer is also the return value.
    expect(dialog.confirm('Sure?', ok, cancel)).toBe(true)
    vi.mocked(window.confirm).mockReturnValue(false)
    expect(dialog.confirm_refund('Cancel it?', 'Notice', ok, cancel)).toBe(false)
    // A native box can't rename its buttons, so the text explains them: OK refunds and then
    // cancels, Cancel cancels directly.
    expect(window.confirm).toHaveBeenLastCalledWith('Notice\n\nCancel it?\n\n【確定】＝退款後撤銷\n【取消】＝直接撤銷')
    expect([ok, cancel].map((called) => called.mock.calls.length)).toEqual([1, 1])
  })
})

describe('the page’s own boxes', () => {
  beforeEach(() => void vi.useFakeTimers())

  it('show a toast for its time, or until it is taken away', () => {
    const closed = vi.fn()
    dialog.toast('<img src=x>', null, closed)
    dialog.toast('stays', 0)
    expect(shown('.simple-toast')).toEqual(['<img src=x>', 'stays'])
    // Without a time of its own the toast lasts 1650 ms: one millisecond earlier nothing may have
    // been called. The toast with time 0 outlives it and goes only with `closeModal`.
    vi.advanceTimersByTime(1649)
    expect(closed).not.toHaveBeenCalled()
    vi.advanceTimersByTime(1)
    expect(closed).toHaveBeenCalledOnce()
    expect(shown('.simple-toast')).toEqual(['stays'])
    dialog.closeModal()
    expect(shown('.simple-toast')).toEqual([])
  })

  it('show one preloader, with the newest title', () => {
    dialog.showPreloader('first')
    dialog.showPreloader('two\nlines')
    // The line break adds no text of its own, so the two words run together here.
    expect(shown('.preloader-overlay .preloader-lite-title')).toEqual(['twolines'])
    dialog.hidePreloader()
    expect(shown('.preloader-overlay')).toEqual([])
  })

  it('close before their answer is acted on, and show the same message once', () => {
    // Without this, the test setup would answer the boxes.
    vi.restoreAllMocks()
    put(document.body, html`<input>`)
    document.querySelector('input')!.focus()
    // Checks from inside the callback: by then the box must be gone and the focus back in the
    // field, or an answer that opens something new would meet the old box.
    const answered = vi.fn(() =>
      expect([shown('.btn-ok').length, document.activeElement?.tagName]).toEqual([0, 'INPUT']),
    )
    const answer = (button: string) => document.querySelector<HTMLElement>(button)!.click()
    for (const button of ['.btn-ok', '.btn-cancel']) {
      // The same function stands for both answers, so OK and Cancel add one call each.
      dialog.confirmHtml(html`<b>Sure?</b>`, answered, answered)
      answer(button)
    }
    // The loop runs once per letter, so the same alert is asked for three times. One box stands,
    // and its single answer brings the calls from 2 to 3.
    for (const _ of 'two') dialog.alert('Sold out', 'Notice', answered)
    expect(shown('.modal-overlay')).toEqual([expect.stringContaining('Sold out')])
    answer('.btn-ok')
    expect(answered).toHaveBeenCalledTimes(3)
  })
  it('let staff go on typing an answer once they have closed a message above it', () => {
    vi.restoreAllMocks()
    dialog.promptHtml('Amount', vi.fn(), vi.fn())
    // The prompt has moved the focus into its own field.
    const field = document.activeElement
    dialog.alert('Not added')
    // The prompt's OK comes first in the page; the second one belongs to the message above it.
    document.querySelectorAll<HTMLElement>('.btn-ok')[1]!.click()
    expect(document.activeElement).toBe(field)
    // Rules out that the focus was merely on the body both times, which the line before would
    // accept.
    expect(field).toBeInstanceOf(HTMLInputElement)
  })
})
