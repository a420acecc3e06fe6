import { shallowReactive, shallowReadonly, type DeepReadonly } from 'vue'
import { readStorage, storageReady, watchStorage, writeStorage } from '@/platform/storage'

export interface User {
  id: number
  /** Stands in the names of photos and drafts. */
  user_id: number
  token: string
  /** Empty while no phone is bound. */
  mobile: string
  /** What the shop knows them by. */
  username: string
  nickname: string
  avatar: string
  /** 1 male, 2 female. */
  gender: number
  birthday: string
  level: number
  region: string

  // What follows is known to this phone only, until the record is loaded anew.
  reader: { readerID: number; switch: boolean }
  sportCustom: { minutes: string | null; distance: string | null }
  community: { id: number; title: string }
}

/** The web page to show next. */
export interface WebPage {
  path: string
  title: string
  cover?: string
  from?: string
}

export interface AppConfig {
  upload: { cdnurl: string }
  category: { id: number; name: string }[]
  swiper: { path: string; title: string }[]
  index_list: object[]
  theme: string | object
}

export interface DailySignIn {
  is_signin: number
  msg: string
  score: number
  successions: number
  self_rank: number
  /** What each day in a row gives: { s1: 5 }. */
  signinscore: Record<string, number>
}

/** Fields whose names begin with "vuex_" outlive the app. */
export interface Session {
  /** Who uses the app; after a session that has lapsed, whose it was. */
  vuex_user: Partial<User>
  /** Empty when signed out. */
  vuex_token: string
  /** The token of somebody who is being let in: the servers have not said yet who it is. */
  vuex_entering: string
  /** Goes back to the server with the next form. */
  vuex__token__: string
  vuex_webs: Partial<WebPage>
  vuex_config: Partial<AppConfig>
  vuex_theme: { key?: string; value?: AppConfig['theme'] }
  /** Set when the user came by an account of another app. */
  vuex_third?: boolean | object
  vuex_wx_uid: string
  vuex_signin: Partial<DailySignIn>
  /** The phone is an iPhone. */
  Equipmentport: boolean
  /** The event whose duty chat is to be opened. */
  match_id: number | string
}

/** Where it is stored. */
export const SESSION_KEY = 'lifeData'
const NUMBERS = ['id', 'user_id', 'gender', 'level']
const EMPTY: Session = {
  vuex_user: {},
  vuex_token: '',
  vuex_entering: '',
  vuex__token__: '',
  vuex_webs: {},
  vuex_config: {},
  vuex_theme: {},
  vuex_third: undefined,
  vuex_wx_uid: '',
  vuex_signin: {},
  Equipmentport: false,
  match_id: '',
}

const state = shallowReactive({ ...EMPTY })
export const session: DeepReadonly<Session> = shallowReadonly(state)

/** Then `session.vuex_user` has an id, too. */
export const signedIn = () => session.vuex_token !== ''

/** Sets a field; one that outlives the app is stored before this returns. */
export function setSession<Name extends Exclude<keyof Session, 'vuex_user' | 'vuex_token'>>(
  name: Name,
  value: Session[Name],
) {
  if (outlives(name)) store({ [name]: value })
  else Object.assign(state, { [name]: value })
}

/** From now on this is who uses the app. Token and record go together: nobody is in without a name. */
export const startSession = (vuex_user: Partial<User> & { id: number }, vuex_token: string) =>
  store({ vuex_user, vuex_token })

/** The session is over; whose it was stays known, for their pages wait for them. */
export const expireSession = () => store({ vuex_token: '' })

/** From now on nobody uses the app. */
export const clearSession = () => store({ vuex_user: {}, vuex_token: '' })

/** Changes some fields of the user's record and leaves the others. */
export const changeUser = (part: Partial<User>) => store({ vuex_user: { ...state.vuex_user, ...part } })

const store = (change: Partial<Session>) => writeStorage(SESSION_KEY, fieldsOf({ ...storedFields(), ...change }))

const outlives = (name: string) => name.startsWith('vuex_')

const storedFields = () => fieldsOf(readStorage(SESSION_KEY))

/** Memory follows storage, whoever wrote there. Fields that did not change keep their place in memory. */
function follow(stored: unknown) {
  const fields = fieldsOf(stored)
  for (const [name, nothing] of Object.entries(EMPTY).filter(([name]) => outlives(name))) {
    const value = isLike(nothing, fields[name]) ? fields[name] : nothing
    if (JSON.stringify(value) !== JSON.stringify(state[name as keyof Session])) Object.assign(state, { [name]: value })
  }
}

function fieldsOf(value: unknown): Record<string, unknown> {
  const fields: Record<string, unknown> = isLike({}, value) ? { ...(value as object) } : {}
  if (isLike({}, fields.vuex_user)) fields.vuex_user = withNumbers(fields.vuex_user as object)
  const { vuex_token: token, vuex_user: user } = fields as Partial<Session>
  // An earlier version let people in before it knew who they were.
  return token && !user?.id ? { ...fields, vuex_token: '', vuex_entering: token } : fields
}

/** Everybody compares the user's numbers, which some servers send as text. `null` is a field that is not there. */
const withNumbers = (user: object) =>
  Object.fromEntries(
    Object.entries(user).map(([name, value]) => [
      name,
      value && NUMBERS.includes(name) ? Number(value) : (value ?? undefined),
    ]),
  )

/** A value of a foreign kind counts as missing. */
const isLike = (model: unknown, value: unknown) =>
  model === undefined || (typeof value === typeof model && value !== null && !Array.isArray(value))

follow(readStorage(SESSION_KEY))
// On a full phone the record lies where it can't be read at once.
void storageReady.then(() => follow(readStorage(SESSION_KEY)))
watchStorage(SESSION_KEY, follow)
