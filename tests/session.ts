import type { Person } from '../server/world/people/people'

/** What the phone of somebody who is signed in holds, as it stands there. */
export async function sessionOf(server: string, { token }: Pick<Person, 'token'>) {
  const reply = await fetch(`${server}/addons/miniform/user/index`, { headers: { token } })
  const { data } = (await reply.json()) as { data: { userInfo: object } }
  return { lifeData: JSON.stringify({ vuex_token: token, vuex_user: data.userInfo }) }
}
