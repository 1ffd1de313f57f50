import { assam, attach, expect, openSale, scan, test, typeIn } from './shop.ts'

test('markup of the service can’t pose as a part of the page, and loads no pictures from other hosts', async ({
  page,
  shop,
}) => {
  await openSale(page)
  const message = 'No <b id="cartarea">search</b><button data-dialog="settingModal">Go on</button>'
  await shop.next({ todo: 'member_search', status: 400, reply: { message } })
  await page.click('#member_search_input')
  await typeIn(page, '#member_searchs', 'Ming')
  const reason = page.locator('#member_search_result p', { hasText: 'No search' })
  await expect(reason).toBeVisible()
  expect(await reason.locator('button, [id]').count()).toBe(0)
  await page.keyboard.press('Escape')

  const viewhtml =
    '<a id="conn_tel">A</a><b id="cartarea" class="grand-total">B</b><a href="/orders">C</a><a href="#" id="x">E</a>' +
    '<a class="use_lv_off primary" data-item_type="0">F</a><input id="amount" value="0">' +
    '<img src="https://elsewhere.example/a.gif"><img src="img/a.svg"><i onclick="x()">D</i><script>x()</script>'
  const member = { user_id: '128', info_name: 'Ming', username: '66000128', email: 'ming@member.test' }
  await shop.next({ todo: 'nqrc_myid', reply: { ...member, set_pt: 1, pt_save_type: 1, pt_auto_save: 1, viewhtml } })
  await attach(page)
  const menu = await page.locator('#checkorder').evaluate((element) => element.innerHTML)
  const [fromService] = menu.replaceAll(' class=""', '').split('<button')
  expect(fromService).toBe(
    '<a id="conn_tel">A</a><b>B</b><a href="/orders" target="_blank" rel="noopener">C</a><a href="#">E</a><a class="use_lv_off" data-item_type="0">F</a><img src="img/a.svg"><i>D</i>',
  )

  await scan(page, assam)
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(1)
})
