import { readdirSync } from 'node:fs'
import writeOutLists from '@csstools/postcss-is-pseudo-class'
import { defineConfig } from 'vite'
import { earlyScripts } from './scripts/early-scripts.ts'
import { fragments } from './scripts/fragments.ts'
import { generations } from './scripts/generations.ts'
import { installation } from './scripts/installation.ts'
import { localShop } from './service/server.ts'

/** The paper of simulated printers is for the sample shop alone. */
const pagesFor = (mode: string) =>
  readdirSync('pages').filter((page) => mode !== 'installation' || page !== 'paper.html')

export default defineConfig(({ mode }) => ({
  root: 'pages',
  publicDir: '../public',
  base: './',
  appType: 'mpa',
  plugins: [installation(), fragments(), generations(), earlyScripts(), localShop()],
  // Older browsers don't know `:is()`. If this were left to the minifier, it would lose some rules for all browsers.
  css: { postcss: { plugins: [writeOutLists()] } },
  build: {
    outDir: '../dist',
    emptyOutDir: true,
    target: ['chrome74', 'safari15.4'],
    modulePreload: { polyfill: false },
    rolldownOptions: { input: pagesFor(mode).map((page) => `pages/${page}`), checks: { pluginTimings: false } },
  },
}))
