import { beforeEach, expect, test, vi } from 'vitest'
import { clearStorage, readStorage } from '@/platform/storage'

/** The phone and the servers, as the app sees them. */
const world = vi.hoisted(() => ({
  config: { cdnurl: '', versionCode: '107' },
  ask: vi.fn(),
  choose: vi.fn(),
  toast: vi.fn(),
  download: vi.fn(),
  hasNewerApp: vi.fn(),
  installPackage: vi.fn(),
  restartApp: vi.fn(),
  release: vi.fn(),
  latest: vi.fn(),
  isOccupied: vi.fn(),
}))
vi.mock('@/platform/dialogs', () => world)
vi.mock('@/platform/http', async original => ({ ...(await original<object>()), ...world }))
vi.mock('@/platform/installer', () => ({ ...world, installedVersion: '2.4.17' }))
vi.mock('../config', () => world)
vi.mock('../session/auth-guard', () => world)
vi.mock('../api/shop', () => ({ shop: { release: world.release } }))
vi.mock('../api/addon', () => ({ addon: { latest: world.latest } }))

const mandatory = { versionCode: 108, content: '更快', iosLink: '/a/108.wgt', enforce: 1 }

async function startApp() {
  vi.resetModules()
  return import('./update')
}

/** Starts the app, which asks for updates. The server offers this release. */
async function start(release: object) {
  vi.clearAllMocks()
  world.release.mockResolvedValue(release)
  const { update } = await startApp()
  await update.update()
  return update.state
}

beforeEach(() => {
  vi.resetAllMocks()
  clearStorage()
  world.config.cdnurl = 'https://pictures.example'
  world.hasNewerApp.mockResolvedValue(true)
  world.download.mockResolvedValue({ statusCode: 200, tempFilePath: 'file:///kept/1/a.wgt' })
})

test('asks the user before a second installation of the same mandatory update', async () => {
  await start(mandatory)
  expect(world.download).toHaveBeenCalledWith(expect.objectContaining({ url: 'https://pictures.example/a/108.wgt' }))
  expect(world.installPackage).toHaveBeenCalledWith('file:///kept/1/a.wgt', true)
  expect(world.restartApp).toHaveBeenCalledOnce()

  await start(mandatory)
  expect(world.ask).toHaveBeenCalledWith(expect.objectContaining({ title: '更新尚未完成' }))
  expect(world.installPackage).not.toHaveBeenCalled()

  await start({ ...mandatory, versionCode: 109, content: null })
  expect(world.download).toHaveBeenCalledOnce()

  await start({ ...mandatory, versionCode: '107' })
  expect(readStorage('fenwshop:update')).toBeUndefined()
})

test('offers no update if the announced address has no newer version than the installed one', async () => {
  world.hasNewerApp.mockResolvedValue(false)
  vi.stubGlobal('location', new URL('https://sport.example/'))
  // The last link is the app's own address, as somebody may type it.
  for (const change of [{}, { enforce: 0 }, { enforce: 0, iosLink: 'http://sport.example' }]) {
    await start({ ...mandatory, ...change })
    expect([world.download, world.choose, world.toast].map(({ mock }) => mock.calls)).toEqual([[], [], []])
  }
  vi.unstubAllGlobals()
})

test("doesn't interrupt a run that began during the installation of an update", async () => {
  world.installPackage.mockImplementation(async () => world.isOccupied.mockReturnValue(true))
  world.latest.mockResolvedValue({
    av_version: '3.0.0',
    av_download_url: 'https://pictures.example/3.wgt',
    av_is_force_update: 1,
  })
  void (await startApp()).getServerNo()
  await vi.waitFor(() => expect(readStorage('fenwshop:update')).toMatchObject({ installed: true }))
  expect([world.ask, world.restartApp].map(({ mock }) => mock.calls)).toEqual([[], []])
})

test('opens the download page of a mandatory update only after the user has agreed', async () => {
  const opened = vi.spyOn(window, 'open').mockReturnValue(null)
  await start({ ...mandatory, iosLink: '/get-the-app' })
  expect(opened).not.toHaveBeenCalled()
  world.ask.mockResolvedValue(true)
  world.release.mockResolvedValue({ ...mandatory, iosLink: '/get-the-app' })
  await (await startApp()).update.update()
  expect(opened).toHaveBeenCalledWith('https://pictures.example/get-the-app', '_blank', 'noopener')
})

test("still offers the main server's update if the shop's server has none", async () => {
  world.latest.mockResolvedValue({
    av_version: '3.0.0',
    av_download_url: 'https://pictures.example/3.wgt',
    av_is_force_update: 1,
  })
  await (await startApp()).getServerNo()
  await start({ ...mandatory, versionCode: 107 })
  await (await startApp()).getServerNo()
  expect(world.download).not.toHaveBeenCalled()
  expect(readStorage('fenwshop:update')).toMatchObject({ versionCode: '3.0.0' })
})

test.each([
  ['https://pictures.example', '.elsewhere.example/108.wgt'],
  ['https://pictures.example', 'https://elsewhere.example/108.wgt'],
  ['http://pictures.example', '/a/108.wgt'],
])('downloads no update from an unsafe address: base address %s, link %s', async (store, iosLink) => {
  world.config.cdnurl = store
  const { link } = await start({ ...mandatory, iosLink })
  expect(link).toBeUndefined()
  expect(world.download).not.toHaveBeenCalled()
})

test("offers the shop's optional updates until the user turns off such offers", async () => {
  world.choose.mockResolvedValue(1)
  const { data } = await start({ ...mandatory, versionCode: 106, enforce: '1', content: '<更快>\r\n更稳' })
  expect(world.choose).toHaveBeenCalledOnce()
  expect(data?.content).toBe('&#60;更快&#62;<br>更稳')

  await start(mandatory)
  expect(world.release).not.toHaveBeenCalled()
})

test('offers an update only once if both servers announce it', async () => {
  world.latest.mockResolvedValue({ av_version: '3.0.0', av_download_url: 'https://pictures.example/3.wgt' })
  world.release.mockResolvedValue({ ...mandatory, enforce: 0 })
  world.choose.mockResolvedValue(-1)
  const { getServerNo, update } = await startApp()
  await Promise.all([getServerNo(), update.update()])
  expect(world.choose).toHaveBeenCalledOnce()
})

test('reports a failed download of an update, and allows another try', async () => {
  world.download.mockResolvedValue({ statusCode: 404, tempFilePath: 'file:///kept/2/a.wgt' })
  const { download } = await start(mandatory)
  expect(world.toast).toHaveBeenCalledWith(expect.stringContaining('更新文件异常'), { duration: 5000 })
  expect(download.start).toBe(false)
})

test.each([
  ['2.4.9', false],
  ['2.4.17', false],
  ['2.10.0', true],
  ['3.0.0', true],
  ['1.9.99', false],
])(
  'offers an update only if it is newer than the installed version 2.4.17: version %s',
  async (av_version, isNewer) => {
    world.latest.mockResolvedValue({ av_version, av_download_url: 'https://app.example/', av_update_log: null })
    const { getServerNo } = await startApp()
    await getServerNo()
    expect(world.choose).toHaveBeenCalledTimes(isNewer ? 1 : 0)
  },
)
