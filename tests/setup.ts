import { rmSync } from 'node:fs'
import { getChromium } from '../scripts/chromium'
import { buildApp, buildServers } from './build'

/** Builds the app that the roads walk through, unless DIST names one. */
export default function setup() {
  process.env.CHROMIUM = getChromium().executablePath
  process.env.SERVERS ??= buildServers()
  if (process.env.DIST) return

  const dist = buildApp()
  process.env.DIST = dist
  return () => rmSync(dist, { recursive: true })
}
