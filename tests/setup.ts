import { rmSync } from 'node:fs'
import { getChromium } from '../scripts/chromium'
import { buildApp, buildServers } from './build'

/** Builds the app for the tests, unless DIST names a folder with a built one. */
export default function setup() {
  process.env.CHROMIUM = getChromium().executablePath
  process.env.SERVERS ??= buildServers()
  if (process.env.DIST) return

  const dist = buildApp()
  process.env.DIST = dist
  return () => rmSync(dist, { recursive: true })
}
