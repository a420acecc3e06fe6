import { people } from '../../server/data/people/people'
import { sessionOf } from '../../tests/session'
import { takePhone, timeUntilUsable } from './phone'

const DOWN_BYTES_PER_SECOND = 400_000 / 8
const UP_BYTES_PER_SECOND = 150_000 / 8
const LATENCY_MS = 600

/** Returns how many times longer the list of courts takes to open by a link than the network needs for its data. */
export async function courtsByLink(app: string) {
  const { page, devtools, putBack } = await takePhone(await sessionOf(app, people[0]))
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 31.2, longitude: 122.9 })
  await devtools.send('Network.enable')
  const line = {
    offline: false,
    latency: LATENCY_MS,
    downloadThroughput: DOWN_BYTES_PER_SECOND,
    uploadThroughput: UP_BYTES_PER_SECOND,
  }
  await devtools.send('Network.emulateNetworkConditions', line)
  let bytes = 0
  devtools.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength))
  const ms = await timeUntilUsable(page, `${app}/#/pages/venue/venue`, '.venue-card')
  const needed = (bytes / DOWN_BYTES_PER_SECOND) * 1000
  await putBack()
  return ms / needed
}
