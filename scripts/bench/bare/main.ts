import { createApp, h, ref } from 'vue'

/** The least that a page of this framework can be, in the app's language: what the app's own pages are measured against. */
createApp({
  setup() {
    const taps = ref(0)
    return () => h('button', { onClick: () => taps.value++ }, `点了${taps.value}下`)
  },
}).mount('#app')
