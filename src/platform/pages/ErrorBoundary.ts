import { defineComponent } from 'vue'

/** Draws a part of a page, such as one row of a list, by itself: if that fails, only this part is missing. */
export default defineComponent({
  setup:
    (_, { slots }) =>
    () =>
      slots.default?.(),
})

/**
 * Whether an error comes from drawing a component. `place` is Vue's name for the origin of the error: in the built app,
 * an address that ends with a number.
 */
export const isRenderError = (place: string) => /render function|#runtime-1$/.test(place)
