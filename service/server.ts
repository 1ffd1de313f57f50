/*
 * Answers the HTTP requests of the shop: commands from the pages, pictures, printer and phone
 * calls, and the handles for tests. `serve` wraps one shop and one `StandIn` in a middleware that
 * tries its own paths in turn and leaves every other request to `next`. A command is decoded,
 * recorded and matched with a planned answer, and unless that plan replaces the reply, `answer`
 * checks the fields and the sign-in, runs the command and saves the shop. `localShop` puts the
 * same middleware into Vite's preview server.
 */
import { readFileSync } from 'node:fs'
import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import { gzipSync } from 'node:zlib'
import type { Plugin } from 'vite'
import { pause } from '../src/lib/wait.ts'
import { addresses } from './addresses.ts'
import { type Answer, refusal } from './command.ts'
import { commands } from './commands.ts'
import { bindPhone } from './devices/display.ts'
import { starPrinter } from './devices/star-printer.ts'
import { decode, type Fields } from './form.ts'
import { couponQr, sampleCoupons } from './members/coupons.ts'
import { codeSentTo, sampleMembers } from './members/members.ts'
import { picture } from './products/pictures.ts'
import { Shop } from './shop.ts'
import { staff, supervisorCode } from './staff/staff.ts'
import { StandIn } from './stand-in.ts'
import { allTakings } from './takings/takings.ts'

/**
 * The fields that carry a sign-in token. A command that needs one of them runs only if the token
 * belongs to a valid sign-in.
 */
const tokens = ['txtToken', 'getToken', 'myToken']

/**
 * Writes lists as unkindly as services may, so that no page relies on more: an empty one as an empty text, and one that has
 * lost an entry as a record with a gap. Here every short list has lost one.
 */
function written(value: unknown): unknown {
  // Texts, numbers and null pass unchanged. The first test is needed because `typeof null` is also
  // 'object'.
  if (!value || typeof value !== 'object') return value
  if (!Array.isArray(value)) return Object.fromEntries(Object.entries(value).map(([name, one]) => [name, written(one)]))
  const list = value.map(written)
  if (!list.length) return ''
  // The first entry keeps key 0 and each later one moves up by one: ['a', 'b', 'c'] becomes {0:
  // 'a', 2: 'b', 3: 'c'}. Lists of one entry, or of ten and more, stay lists.
  return list.length > 1 && list.length < 10 ? Object.fromEntries(list.map((one, at) => [at && at + 1, one])) : list
}

export function answer(shop: Shop, fields: Fields, known = commands): Answer {
  const todo = String(fields.todo ?? '')
  const command = Object.hasOwn(known, todo) ? known[todo] : undefined
  if (!command) return refusal(`This shop knows no command "${todo}".`)
  const needs = command.needs.split(' ').filter(Boolean)
  // Only the presence of a field counts here; an empty one passes, and the command itself must
  // deal with it.
  const missing = needs.filter((name) => !(name in fields))
  if (missing.length) return refusal(`The command "${todo}" lacks ${missing.join(', ')}.`)
  const needed = needs.filter((name) => tokens.includes(name))
  // For a command that needs no token, such as `poslogin`, this list is empty and `by` is
  // undefined at run time despite its type, so such a command must not use it.
  const by = needed.map((name) => shop.whoHas(fields[name]))
  if (by.includes(undefined)) return { status: 100 }
  // The takings of past orders are worked out from their state, before the command can change it.
  allTakings(shop)
  const reply = command.run({ fields, shop, by: by[0]! })
  shop.save()
  // Pages store the answer to a sign-in as it comes, so its lists stay lists.
  return todo.startsWith('poslogin') ? reply : (written(reply) as Answer)
}

const bodyOf = async (request: IncomingMessage): Promise<string> => {
  const parts: Buffer[] = []
  for await (const part of request) parts.push(part)
  // The bytes are joined before they become text, because a character of several bytes may be
  // split between two parts.
  return Buffer.concat(parts).toString()
}

/** Serves the shop beside the pages: commands, pictures, and the handles for tests. */
export function serve(shop: Shop) {
  const standIn = new StandIn(shop)
  const { paper } = standIn

  const handle = async (request: IncomingMessage, response: ServerResponse, next: () => void): Promise<void> => {
    // The base address only lets a bare path be parsed. A malformed percent escape throws here and
    // ends in the 400 answer below.
    const path = decodeURIComponent(new URL(request.url ?? '/', 'http://shop').pathname)
    // The pages may lie on another host.
    response.setHeader('access-control-allow-origin', '*')
    // `JSON.stringify(undefined)` gives no text to compress, so a handle that returns nothing is
    // answered with null.
    const json = (value: unknown) => {
      response.setHeader('content-type', 'application/json')
      response.setHeader('content-encoding', 'gzip')
      response.end(gzipSync(JSON.stringify(value ?? null), { level: 1 }))
    }

    const act = standIn.handles[`${request.method} ${path}`]
    if (act) return json(await act(await bodyOf(request)))

    if (path === '/stand-in/terminal/line') return standIn.terminal.open(response)

    if (path === '/print-manager.js') {
      response.setHeader('content-type', 'text/javascript')
      response.end(readFileSync('service/devices/print-manager.js'))
      return
    }

    if (path.startsWith('/StarWebPRNT/')) {
      response.setHeader('content-type', 'text/xml')
      response.end(await starPrinter(path, await bodyOf(request), paper))
      return
    }

    if (path.startsWith('/img/')) {
      response.setHeader('content-type', 'image/svg+xml')
      response.setHeader('cache-control', 'max-age=86400')
      response.end(picture(path.slice('/img/'.length)))
      return
    }

    if (path === '/api/reserved.php') {
      const fields = decode(await bodyOf(request))
      // Requests at this address are recorded like commands, but planned answers and the service
      // fault don't apply to them.
      standIn.requests.push(fields)
      response.end(bindPhone(shop, fields))
      return
    }

    const known = addresses[path]
    // Whatever is no command address, or isn't sent by POST, is left to the server of the pages.
    if (!known || request.method !== 'POST') return next()
    // The connection breaks before the body is read, so the request is neither recorded nor run,
    // and a plan for it stays in place.
    if (paper.faults.service) return void response.destroy()
    const fields = decode(await bodyOf(request))
    standIn.requests.push(fields)
    // Taking a plan removes it, so it shapes one request only.
    const plan = standIn.planFor(fields)
    // A plan with only a delay or a hold still lets the shop do the work, and so does a lost
    // answer, even if it also names a status. With {status: 500} alone, `answer` isn't called and
    // the shop stays as it was.
    const replaced = plan && !plan.lost && (plan.status !== undefined || plan.reply || plan.raw !== undefined)
    const reply = replaced ? { status: plan.status ?? 200, ...plan.reply } : answer(shop, fields, known)
    // The command has already run by now, so a test can look at its effect while the page still
    // waits. A delay starts only after a held answer is let go.
    await plan?.letGo
    if (plan?.delay) await pause(plan.delay)
    // Broken off, not missing: without any answer, a browser sends the request once more by itself.
    if (plan?.lost) response.write('{', () => response.destroy())
    else if (plan?.raw !== undefined) response.end(plan.raw)
    else json(reply)
  }

  return (request: IncomingMessage, response: ServerResponse, next: () => void): Promise<void> =>
    handle(request, response, next).catch((error: Error) => {
      // The page is told what was wrong, and the shop stays open for all others.
      console.error(`${request.method} ${request.url} failed`, error)
      // Once the headers are out, the status can no longer change.
      if (!response.headersSent) response.statusCode = 400
      response.end(error.message)
    })
}

export const localShop = (): Plugin => ({
  name: 'local-shop',
  configurePreviewServer(server) {
    // Without SHOP_FILE the shop lives in memory only, and each start is fresh.
    const shop = new Shop(process.env.SHOP_FILE, Number(process.env.SHOP_PRODUCTS ?? 0))
    // Vite calls this hook before it adds its own middlewares, so the shop sees each request
    // first.
    server.middlewares.use(serve(shop))
    // An asset's name changes with its content.
    server.middlewares.use('/assets', (_request, response, next) => {
      response.setHeader('cache-control', 'max-age=31536000, immutable')
      next()
    })
    shop.realtime.attach(server.httpServer as Server)
    // The addresses are read inside this function because Vite knows them only once the server is
    // listening.
    server.printUrls = () => {
      const width = Math.max(...staff.map(({ email }) => email.length))
      const address = `${server.resolvedUrls?.local[0]}login.html`
      console.log(`\n  The shop is open: ${address}`)
      console.log(`  For customers, in another window: ${address.replace('login.html', 'login_c.html')}`)
      console.log(`  With a simulated payment terminal: ${address}?terminal=simulated\n`)
      for (const { email, password, name } of staff) console.log(`  ${email.padEnd(width)}  ${password}  ${name}`)
      console.log(`\n  The supervisor's code: ${supervisorCode}`)
      console.log(
        '\n  Members: what to type, the code to scan, the one-time password "sent" to the phone, and the credit',
      )
      for (const member of sampleMembers) {
        const { tel, email, code, credit } = member
        console.log(`    ${(tel || email).padEnd(16)}  ${code}  ${codeSentTo(member)}  $${credit}`)
      }
      console.log(
        `  In the coupon's QR codes:\n${sampleCoupons.map((coupon) => `    ${couponQr(coupon)}`).join('\n')}\n`,
      )
    }
  },
})
