import { request, type HttpResponse } from '@/platform/http'
import { requestConfig } from '../config'
import type { Reply } from '../reply'
import { session } from '../session'
import { v1Table } from './v1-table'

/** The row stands in the type, so that the editor shows the names of the fields at the place of the call. */
type V1Api = { [Name in keyof typeof v1Table]: V1Call<(typeof v1Table)[Name]> }
/** `Beside` is what the reply holds outside of its data. */
type V1Call<Row extends string> = <Data = unknown, Beside = unknown>(
  ...values: Arguments<Row>
) => Promise<HttpResponse<Reply<Data> & Beside>>

type Arguments<Row extends string> = Row extends `${string} ${string} ${infer Names}` ? Values<Names> : []
type Values<Names extends string> = Names extends '...'
  ? [fields?: object]
  : Names extends `${infer Name} ${infer Rest}`
    ? [Value<Name>?, ...Values<Rest>]
    : [Value<Names>?]
type Value<Name extends string> = string | number | boolean | object | null | undefined | Name

/** The v1 endpoints. Any answer of the server resolves; a value that is left out does not travel. */
export const api = Object.fromEntries(
  Object.entries(v1Table).map(([name, row]) => [name, (...values: unknown[]) => send(row, values)]),
) as V1Api

function send(row: string, values: unknown[]) {
  const [way, path, ...names] = row.split(' ')
  const [method, isJson] = way.split(':') as ['GET' | 'POST', string?]
  return request({
    url: requestConfig.baseUrl + path,
    method,
    header: {
      'content-type': isJson ? 'application/json' : 'application/x-www-form-urlencoded',
      token: session.vuex_token,
    },
    data:
      names[0] === '...'
        ? { ...(values[0] as object) }
        : Object.fromEntries(names.map((name, at) => [name, values[at]])),
  })
}
