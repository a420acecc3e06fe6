import { version as vue } from 'vue'
import { installedVersion } from '@/platform/installer'
import { sys } from '@/platform/system'

/** Describes the phone and the app. It is sent with feedback, to help find faults. */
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
    versionCode: installedVersion.replaceAll('.', ''),
    version: installedVersion,
    origin: location.origin,
  }
}
