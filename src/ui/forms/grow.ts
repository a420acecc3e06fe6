import type { Directive } from 'vue'

const fit = (field: HTMLTextAreaElement) => {
  field.style.height = 'auto'
  field.style.height = `${field.scrollHeight}px`
}

/** A text field as high as its text, also where the style sheet's `field-sizing` is not known. */
export const vGrow: Directive<HTMLTextAreaElement> = CSS.supports('field-sizing', 'content')
  ? {}
  : { mounted: fit, updated: fit }
