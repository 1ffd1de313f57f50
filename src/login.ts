/*
 * Starts the page with the sign-in screen as its set-up.
 */
import { start } from './pos.ts'
import { signIn } from './sign-in/screen.ts'

start(signIn)
