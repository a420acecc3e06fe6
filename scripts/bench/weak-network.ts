import { people } from '../../server/world/people/people'
import { sessionOf } from '../../tests/session'
import { takePhone, timeUntilUsable } from './phone'

/** Bytes a second, and ms until an answer begins. */
const DOWN = 400_000 / 8
const UP = 150_000 / 8
const DELAY = 600

/** How many times longer somebody who follows a link waits for the courts than their bytes take on the way. */
export async function courtsByLink(app: string) {
  const { page, devtools, putBack } = await takePhone(await sessionOf(app, people[0]))
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 31.2, longitude: 122.9 })
  await devtools.send('Network.enable')
  const line = { offline: false, latency: DELAY, downloadThroughput: DOWN, uploadThroughput: UP }
  await devtools.send('Network.emulateNetworkConditions', line)
  let bytes = 0
  devtools.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength))
  const ms = await timeUntilUsable(page, `${app}/#/pages/venue/venue`, '.venue-card')
  const needed = (bytes / DOWN) * 1000
  await putBack()
  return ms / needed
}
