import { choose } from './dialogs'

/**
 * Whether the app uses the mock server. Only then does it simulate what a browser lacks, such as payments, so that
 * developers can try it. A released build never does, even if it lacks the address of its servers.
 */
export const hasMockServer = !import.meta.env.VITE_APP_URL && import.meta.env.MODE !== 'production'

/**
 * Simulates something that a browser lacks: the developer chooses what the phone answers. Returns the index of the
 * answer, or -1 if the list was closed, which means that the user cancels. With real servers nobody is asked, and it
 * returns the last answer: that of a phone which can't do this.
 */
export const simulatePhone = async (what: string, answers = ['成功', '失败']) =>
  hasMockServer ? choose(answers, `浏览器没有${what}，请替手机回答`) : answers.length - 1
