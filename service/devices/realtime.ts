/*
 * Passes messages between clients over WebSockets on an existing HTTP server. A client first sends
 * a connect request, which admits it by a one-time password or by the older key; later requests on
 * that connection subscribe and publish. Published content goes to whoever is in the channel's set
 * at that moment, and nothing is kept for later subscribers.
 */
import { randomBytes } from 'node:crypto'
import type { Server } from 'node:http'
import { type WebSocket, WebSocketServer } from 'ws'
import { settings } from '../../src/installation.ts'

type Request = Record<string, string> & { id: number }

/**
 * The stand-in for the realtime service: clients with a one-time password may publish and subscribe. The oldest sales screens and
 * displays connect with a key instead, and hear only each other.
 */
export class Realtime {
  readonly #passwords = new Set<string>()
  readonly #sockets = new WebSocketServer({ noServer: true })
  readonly #channels = new Map<string, Set<WebSocket>>()

  /** Each password opens one connection. */
  password(): string {
    const password = randomBytes(12).toString('hex')
    this.#passwords.add(password)
    return password
  }

  interrupt(): void {
    for (const socket of this.#sockets.clients) socket.terminate()
  }

  attach(server: Server): void {
    server.on('upgrade', (request, socket, head) => {
      if (request.url !== '/ws') return socket.destroy()
      this.#sockets.handleUpgrade(request, socket, head, (client) => this.#serve(client))
    })
  }

  #serve(client: WebSocket): void {
    let admitted = false
    let world = ''
    const serve = (request: Request) => {
      const answer = (code: number, content = '') => client.send(JSON.stringify({ id: request.id, code, content }))
      if (request.connect) {
        // The prefix keeps the two groups apart: the channel news is filed as "older news" for old
        // clients, while the messages themselves still name it news.
        world = request.connect === settings.realtimeKeyOld ? 'older ' : ''
        // Deleting succeeds only for a password still in the set, so the check also uses it up. A
        // second connect with the same one gets 401.
        admitted = !!world || this.#passwords.delete(request.password ?? '')
      }
      if (!admitted) return answer(401, 'This connection has no valid password.')
      if (request.subscribe) this.#members(world + request.subscribe).add(client)
      if (request.publish) {
        const message = JSON.stringify({ channel: request.publish, content: request.content })
        for (const member of this.#members(world + request.publish)) member.send(message)
      }
      answer(200)
    }
    client.on('message', (data) => {
      try {
        serve(JSON.parse(String(data)))
      } catch {
        client.close(1007, 'This is no request.')
      }
    })
    client.on('close', () => {
      // Without this, publishing would go on sending to closed sockets.
      for (const members of this.#channels.values()) members.delete(client)
    })
  }

  #members(channel: string): Set<WebSocket> {
    const members = this.#channels.get(channel) ?? new Set()
    this.#channels.set(channel, members)
    return members
  }
}
