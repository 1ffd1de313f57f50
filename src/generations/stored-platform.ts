import { index_v10 } from '../index_v10.ts'
import { store } from '../lib/store/store.ts'
import type { Platform } from '../shell/platform.ts'

/**
 * Where the sign-in page said that this device runs. What the app says of itself counts more: the store may have come
 * from another device.
 */
export const storedPlatform = (): Platform =>
  (!window.nativeBridge && (store.get('devicePlatform') as Platform)) || index_v10.operations.getplatform()
