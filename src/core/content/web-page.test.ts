import { beforeEach, describe, expect, it } from 'vitest'
import { startSession, session, setSession } from '../session/session'
import { webPageUrl, replaceToken, isTrustedAddress, readWebPageData, showSharedPage, withoutToken } from './web-page'

const ours = `${location.origin}/h5/walk`

it("passes the user's token only to web pages on our own servers", () => {
  startSession({ id: 7 }, 'secret')
  expect(readWebPageData(webPageUrl(15, ours))).toEqual({
    id: 15,
    token: 'secret',
    baseUrl: `${location.origin}/`,
    from: 'APP',
  })
  for (const foreign of ['https://other.example/walk', `${location.origin}.other.example/`, 'javascript:alert(1)']) {
    expect(isTrustedAddress(foreign)).toBe(false)
    expect(webPageUrl(15, foreign)).not.toContain('secret')
  }
})

it("ignores the data in a web page's address unless it is complete, plain JSON", () => {
  const data = encodeURIComponent('{"id":7}')
  expect(readWebPageData(`${ours}?data=${data}&timestamp=1`)).toBeUndefined()
  expect(readWebPageData(`${ours}?timestamp=1`)).toBeUndefined()
  expect(readWebPageData(`${ours}?data={"id":7,&timestamp=1`)).toBeUndefined()
})

it("removes the user's token, and nothing else, from the address of a shared page", () => {
  const page = (path: string) => ({ path, title: '城市健步走' })
  const cases = [
    ['?data={"id":7,"token":"secret","from":"APP"}&timestamp=1', '?data={"id":7,"from":"APP"}&timestamp=1'],
    [
      `?data=${encodeURIComponent('{"token":"secret","id":7}')}&timestamp=1`,
      `?data=${encodeURIComponent('{"id":7}')}&timestamp=1`,
    ],
    ['?token=secret&id=7', '?id=7'],
    ['?id=7&token=secret', '?id=7&'],
    ['?timestamp=1', '?timestamp=1'],
  ]
  for (const [path, shown] of cases) expect(withoutToken(page(ours + path))).toEqual(page(ours + shown))
})

it("replaces the user's old token in the address of a web page by the new token", () => {
  const cases = [
    ['?data={"token":"","title":"走&跑"}&timestamp=1', '?data={"token":"new","title":"走\\u0026跑"}&timestamp=1'],
    [
      `?data=${encodeURIComponent('{"token":"old","id":7}')}&timestamp=1`,
      `?data=${encodeURIComponent('{"token":"new","id":7}')}&timestamp=1`,
    ],
    ['?data={"id":7}&timestamp=1', '?data={"id":7}&timestamp=1'],
    ['?token=&id=7', '?token=new&id=7'],
  ]
  for (const [address, renewed] of cases) expect(replaceToken('new', ours + address)).toBe(ours + renewed)
})

describe('opens web pages that other users have shared', () => {
  beforeEach(() => {
    startSession({ id: 7 }, 'secret')
    setSession('vuex_webs', {})
  })
  const passOn = (path: unknown) => showSharedPage(encodeURIComponent(JSON.stringify({ path, title: '健步走' })))

  it('adds the token of the user who opens the page if it is on our own servers', () => {
    passOn(`${ours}?data={"id":7,"sport":2,"token":"theirs","baseUrl":"https://other.example/"}&timestamp=1`)
    const data = { id: 7, sport: 2, token: 'secret', baseUrl: `${location.origin}/`, from: 'APP' }
    expect(readWebPageData(session.vuex_webs.path)).toEqual(data)
  })

  it("doesn't add the user's token if the page is on a foreign server", () => {
    passOn('https://other.example/?data={"id":7}&timestamp=1')
    expect(session.vuex_webs.path).toContain('https://other.example/')
    expect(session.vuex_webs.path).not.toContain('secret')
  })

  it("a shared page without a valid address isn't opened", () => {
    for (const path of [undefined, 7, { href: ours }]) passOn(path)
    for (const record of [undefined, '', '%', '%7B', 'null']) showSharedPage(record)
    expect(session.vuex_webs).toEqual({})
  })
})
