import { ref } from 'vue'
import { readStorageAs } from '@/core/api/records'
import { ask } from '@/platform/dialogs'
import { onShow } from '@/platform/pages'
import { removeStorage, writeStorage } from '@/platform/storage'

interface Entry {
  keywords: string
}

/** The user's searches, the latest first. They are stored on the phone under this key. */
export function useSearchHistory(key: string) {
  const kept = () => readStorageAs<Entry[]>(key, [{ keywords: '' }]).map(({ keywords }) => keywords)
  const searches = ref(kept())
  // Another search page that was opened on top of this one may have added searches.
  onShow(() => (searches.value = kept()))

  return {
    searches,
    add(words: string) {
      searches.value = [words, ...kept().filter(each => each !== words)]
      writeStorage(
        key,
        searches.value.map((keywords): Entry => ({ keywords })),
      )
    },
    async clear() {
      if (!(await ask({ title: '提示', content: '是否清理全部搜索历史？该操作不可逆。' }))) return
      searches.value = []
      removeStorage(key)
    },
  }
}
