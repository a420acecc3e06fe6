import type { Directive } from 'vue'

const fit = (field: HTMLTextAreaElement) => {
  field.style.height = 'auto'
  field.style.height = `${field.scrollHeight}px`
}

/** Makes a text field as high as its text in browsers that don't support `field-sizing` in the style sheet. */
export const vGrow: Directive<HTMLTextAreaElement> = CSS.supports('field-sizing', 'content')
  ? {}
  : { mounted: fit, updated: fit }
