import { createApp, h, ref } from 'vue'

/** The least that a page of this framework can be: what the app's own pages are measured against. */
createApp({
  setup() {
    const taps = ref(0)
    return () => h('button', { onClick: () => taps.value++ }, taps.value)
  },
}).mount('#app')
