import { index_v10 } from '../index_v10.ts'
import { store } from '../lib/store/store.ts'
import type { Platform } from '../shell/platform.ts'

/** The platform that the sign-in page has stored. In the app, the app's own word counts. */
export const storedPlatform = (): Platform =>
  (!window.nativeBridge && (store.get('devicePlatform') as Platform)) || index_v10.operations.getplatform()
