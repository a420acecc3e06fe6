import { ref } from 'vue'
import { ask } from '@/platform/dialogs'
import { readStorage, removeStorage, writeStorage } from '@/platform/storage'

interface Entry {
  keywords: string
}

/** What somebody has searched for, the latest first; kept on the phone under a key of its own. */
export function useSearchHistory(key: string) {
  const kept = readStorage<Entry[]>(key)
  const searches = ref(Array.isArray(kept) ? kept.map(({ keywords }) => keywords) : [])
  return {
    searches,
    add(words: string) {
      searches.value = [words, ...searches.value.filter(each => each !== words)]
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
