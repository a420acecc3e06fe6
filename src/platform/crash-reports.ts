import { toast } from './dialogs'

/**
 * A native shell has a component here that reports crashes. A browser has none, so this only shows that a fault of the
 * app reaches the console, as any other does.
 */
export function testCrashReports() {
  reportError(new Error('Test of the crash reports'))
  toast('测试错误已写入浏览器控制台')
}
