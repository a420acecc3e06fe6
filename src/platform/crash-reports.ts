import { toast } from './dialogs'

/**
 * Tests the crash reports. Only a native app can send them: in a browser, this just shows that an error of the app
 * appears in the console, as any other does.
 */
export function testCrashReports() {
  reportError(new Error('Test of the crash reports'))
  toast('测试错误已写入浏览器控制台')
}
