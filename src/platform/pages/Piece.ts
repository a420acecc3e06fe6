import { defineComponent } from 'vue'

/** Draws a part of a page by itself: what is odd in it, such as one row of a list, takes nothing else away. */
export default defineComponent({
  setup:
    (_, { slots }) =>
    () =>
      slots.default?.(),
})

/** Whether an error comes from drawing, by the place that Vue names: in the built app an address that ends with a number. */
export const isDrawing = (place: string) => /render function|#runtime-1$/.test(place)
