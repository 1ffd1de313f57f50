/*
 * Runs `exchange` off the main thread and posts what it gives back.
 */
import { exchange, parse } from './exchange.ts'

self.onmessage = async ({ data: [address, form] }: MessageEvent<[string, string]>) =>
  self.postMessage(await exchange(address, new URLSearchParams(form), parse))
