import { choose } from './dialogs'

/**
 * What a browser lacks may be made up, to try the app. A build that is released never does so, also where somebody forgot to
 * say where its servers are.
 */
export const hasLocalServers = !import.meta.env.VITE_APP_URL && import.meta.env.MODE !== 'production'

/**
 * Where the browser has no such thing, the person at the screen answers for the phone. The last answer is that of a phone
 * without it, and with real servers the only one: nobody is troubled for it then, and what would ask is not offered.
 * Answers the place of the chosen answer, or -1 when the sheet was closed: the same as cancelling on a phone.
 */
export const askPhone = async (what: string, answers = ['成功', '失败']) =>
  hasLocalServers ? choose(answers, `浏览器没有${what}，请替手机回答`) : answers.length - 1
