import { expect, it } from 'vitest'
import { Refusal } from '@/core/api/failures'
import { HttpFailure } from '@/platform/http'
import { withLostReplyHint } from './passwords'

it('if the servers refuse a retry after a lost reply, says that the new password may already work', async () => {
  const answers = [new Refusal('验证码不正确'), new HttpFailure('request:fail'), new Refusal('验证码不正确')]
  const send = withLostReplyHint(() => Promise.reject(answers.shift()!))
  await expect(send()).rejects.toThrow('验证码不正确')
  await expect(send()).rejects.toThrow('request:fail')
  await expect(send()).rejects.toThrow('可能已经生效')
})
