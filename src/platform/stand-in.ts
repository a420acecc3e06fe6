import { choose } from './dialogs'

/**
 * Where the browser has no such thing, the person at the screen answers for the phone.
 * Answers the place of the chosen answer, or -1 when the sheet was closed: the same as cancelling on a phone.
 */
export const askPhone = (what: string, answers = ['成功', '失败']) => choose(answers, `浏览器没有${what}，请替手机回答`)

/** No browser tells which apps a phone has. What stands in for these is always there, and may answer that it isn't. */
export const isInstalled = async (_app: 'alipay' | 'weixin' | 'qq' | 'weibo') => true
