import { version as vue } from 'vue'
import { config } from '@/core/config'
import { sys } from '@/platform/system'

/** What those who mend the app want to know of the phone. */
export function deviceRecord() {
  const { brand, model, platform, version } = sys()
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  return {
    language: navigator.language,
    brand,
    model,
    system: `${platform} ${version}`.trim(),
    platform,
    startupTime: Math.round(performance.timeOrigin),
    launchLoadedTime: Math.round(performance.timeOrigin + (start?.domContentLoadedEventEnd ?? 0)),
    vue,
    innerVersion: navigator.userAgent,
    versionCode: config.versionCode,
    version: config.versionName,
    origin: location.origin,
  }
}
