import { addon } from '@/core/api/addon'
import { inBackground } from '@/core/api/failures'
import { isRecord } from '@/core/api/records'
import { session, setSession, type AppConfig } from '@/core/session/session'
import { os } from '@/platform/system'

/** Loads the city's settings of the app in the background. The first page doesn't need them. */
export async function fetchSetup() {
  setSession('Equipmentport', os() === 'ios')
  const config = await inBackground(() => addon.config<AppConfig>())
  if (!isRecord(config)) return
  const { theme } = config
  const { default: md5 } = await import('spark-md5')
  const key = md5.hash(typeof theme === 'string' ? theme : JSON.stringify(theme ?? null))
  if (session.vuex_theme.key !== key) setSession('vuex_theme', { key, value: theme })
  setSession('vuex_config', config)
}
