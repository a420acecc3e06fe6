import type { Person } from '../server/data/people/people'

/** Returns what `localStorage` holds on the phone of a signed-in user. */
export async function sessionOf(server: string, { token }: Pick<Person, 'token'>) {
  const reply = await fetch(`${server}/addons/miniform/user/index`, { headers: { token } })
  const { data } = (await reply.json()) as { data: { userInfo: object } }
  return { lifeData: JSON.stringify({ vuex_token: token, vuex_user: data.userInfo }) }
}
