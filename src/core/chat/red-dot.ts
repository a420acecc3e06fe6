import { ref } from 'vue'

/** Whether there is an unseen notice. In a file of its own, so that the first page can show it without loading the chat. */
export const systemRedDot = ref(false)
