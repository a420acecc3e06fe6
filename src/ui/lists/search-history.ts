import { ref } from 'vue'
import { readKept } from '@/core/records'
import { ask } from '@/platform/dialogs'
import { onShow } from '@/platform/pages'
import { removeStorage, writeStorage } from '@/platform/storage'

interface Entry {
  keywords: string
}

/** What somebody has searched for, the latest first; kept on the phone under a key of its own. */
export function useSearchHistory(key: string) {
  const kept = () => readKept<Entry[]>(key, [{ keywords: '' }]).map(({ keywords }) => keywords)
  const searches = ref(kept())
  // Another search page may lie above this one, and write there, too.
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
