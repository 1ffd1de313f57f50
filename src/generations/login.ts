import { start } from '../pos.ts'
import { refusals } from '../sign-in/login.ts'
import { signIn } from '../sign-in/screen.ts'
import { addresses } from './addresses.ts'
import { place } from './place.ts'
import { signIns } from './sign-ins.ts'

const read = signIns[place.pages.index]
// Show the older services' own words when they refuse a sign-in.
if (place.pages.index in addresses) delete refusals[500]
start({ ...signIn, ...place, service: { ...place.service, ...(read && { read }) } })
