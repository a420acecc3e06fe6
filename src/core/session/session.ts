import { shallowReactive, shallowReadonly, type DeepReadonly } from 'vue'
import { readStorage, storageReady, watchStorage, writeStorage } from '@/platform/storage'

export interface User {
  id: number
  /** Id of the user in posts, comments and profiles, and in the names of photos. */
  user_id: number
  token: string
  /** Empty while no phone number is bound. */
  mobile: string
  /** The user's name at the shop. */
  username: string
  nickname: string
  avatar: string
  /** 1 male, 2 female. */
  gender: number
  birthday: string
  level: number
  region: string

  // The fields below are only stored on this phone. They last until the next sign-in.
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
  /** Points for signing in on several days in a row, by the number of days: { s1: 5 }. */
  signinscore: Record<string, number>
}

/** Fields whose names begin with "vuex_" are stored. The others are lost when the app is closed. */
export interface Session {
  /** The signed-in user or, once the session has expired, the last one. */
  vuex_user: Partial<User>
  /** Empty when signed out. */
  vuex_token: string
  /** Token of a sign-in under way. The user's record hasn't been loaded yet. */
  vuex_entering: string
  /** Form token from the last reply. It is sent back with the next form. */
  vuex__token__: string
  vuex_webs: Partial<WebPage>
  vuex_config: Partial<AppConfig>
  vuex_theme: { key?: string; value?: AppConfig['theme'] }
  /** Set when the user signs in with the account of another app. */
  vuex_third?: boolean | object
  vuex_wx_uid: string
  vuex_signin: Partial<DailySignIn>
  /** Whether the phone is an iPhone. */
  Equipmentport: boolean
  /** The event whose duty chat is to be opened. */
  match_id: number | string
}

export const SESSION_KEY = 'lifeData'
const NUMBER_FIELDS = ['id', 'user_id', 'gender', 'level']
const EMPTY_SESSION: Session = {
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

const state = shallowReactive({ ...EMPTY_SESSION })
export const session: DeepReadonly<Session> = shallowReadonly(state)

/** Whether a user is signed in. Then `session.vuex_user` has an id, too. */
export const signedIn = () => session.vuex_token !== ''

/** Sets a field of the session. A field that is stored is already written to the storage when the function returns. */
export function setSession<Name extends Exclude<keyof Session, 'vuex_user' | 'vuex_token'>>(
  name: Name,
  value: Session[Name],
) {
  if (isStoredField(name)) storeFields({ [name]: value })
  else Object.assign(state, { [name]: value })
}

/** Signs in a user. Token and record are stored together, so that nobody is signed in without an id. */
export const startSession = (vuex_user: Partial<User> & { id: number }, vuex_token: string) =>
  storeFields({ vuex_user, vuex_token })

/** Ends the session, but remembers the user: the open pages wait until the same user signs in again. */
export const expireSession = () => storeFields({ vuex_token: '' })

/** Ends the session, and forgets the user. */
export const clearSession = () => storeFields({ vuex_user: {}, vuex_token: '' })

/** Changes some fields of the user's record and leaves the others. */
export const updateUser = (part: Partial<User>) => storeFields({ vuex_user: { ...state.vuex_user, ...part } })

const storeFields = (change: Partial<Session>) => writeStorage(SESSION_KEY, fieldsOf({ ...storedFields(), ...change }))

const isStoredField = (name: string) => name.startsWith('vuex_')

const storedFields = () => fieldsOf(readStorage(SESSION_KEY))

/** Loads the stored fields into memory, also after a change in another tab. Unchanged fields keep their objects. */
function loadFields(stored: unknown) {
  const fields = fieldsOf(stored)
  for (const [name, nothing] of Object.entries(EMPTY_SESSION).filter(([name]) => isStoredField(name))) {
    const value = isLike(nothing, fields[name]) ? fields[name] : nothing
    if (JSON.stringify(value) !== JSON.stringify(state[name as keyof Session])) Object.assign(state, { [name]: value })
  }
}

function fieldsOf(value: unknown): Record<string, unknown> {
  const fields: Record<string, unknown> = isLike({}, value) ? { ...(value as object) } : {}
  if (isLike({}, fields.vuex_user)) fields.vuex_user = withNumbers(fields.vuex_user as object)
  const { vuex_token: token, vuex_user: user } = fields as Partial<Session>
  // An earlier version stored the token before the user's record was loaded. Such a token belongs to a sign-in under
  // way.
  return token && !user?.id ? { ...fields, vuex_token: '', vuex_entering: token } : fields
}

/**
 * Converts the user's ids, gender and level to numbers, as some servers send them as text. `null` becomes undefined.
 */
const withNumbers = (user: object) =>
  Object.fromEntries(
    Object.entries(user).map(([name, value]) => [
      name,
      value && NUMBER_FIELDS.includes(name) ? Number(value) : (value ?? undefined),
    ]),
  )

/** Whether a value has the same type as `model`. A value of another type counts as missing. */
const isLike = (model: unknown, value: unknown) =>
  model === undefined || (typeof value === typeof model && value !== null && !Array.isArray(value))

loadFields(readStorage(SESSION_KEY))
// If the browser's storage is full, the session is in a database that has to be loaded first.
void storageReady.then(() => loadFields(readStorage(SESSION_KEY)))
watchStorage(SESSION_KEY, loadFields)
