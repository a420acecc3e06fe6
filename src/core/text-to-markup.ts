/** What people wrote, as markup: what looks like a tag stays text, and lines break where they did. */
export const textToMarkup = (text: string) =>
  text.replace(/[&<>"']/g, sign => `&#${sign.charCodeAt(0)};`).replace(/\r\n|\n/g, '<br>')

/** The words of a piece of markup, without anything else in it. */
export const markupToText = (markup: string | null) =>
  new DOMParser().parseFromString((markup ?? '').replace(/<br\s*\/?>/gi, ' '), 'text/html').body.textContent ?? ''
