import { accepted, type Reply } from './reply'
import { HttpFailure, type HttpResponse } from '@/platform/http'

/** What a call answers with, freed of its covers: the three ways to the servers wrap it differently. */
export type DataOf<Answer> =
  Answer extends HttpResponse<infer Body> ? DataOf<Body> : Answer extends Reply<infer Data> ? Data : Answer

/** The server said no; the message is its own. */
export class Refusal extends Error {}

/** Takes the data out of a response, a reply or neither. */
export function dataOf<Answer>(answer: Answer): DataOf<Answer>
export function dataOf(answer: unknown): unknown {
  if (!isRecord(answer)) throw new Refusal()
  if ('statusCode' in answer) return dataOf(answer.data)
  if (!isReply(answer)) return answer
  if (!accepted(answer)) throw new Refusal(answer.msg)
  return answer.data
}

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

/** Whether the servers said anything: neither broke down nor let a web page answer, as a hotel's network does. */
export const isAnswer = ({ statusCode, data }: HttpResponse) => statusCode < 500 && isRecord(data)

/** The reply to what somebody did. Anything else in its place is a failure of the network, of which `once` tells them. */
export function replyOf<Body>(answer: HttpResponse<Body>) {
  if (!isAnswer(answer)) throw new HttpFailure('request:fail 网络请求错误！')
  return answer.data
}

const isReply = (value: object): value is Reply => 'code' in value
