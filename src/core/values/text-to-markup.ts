/** Converts a user's text to markup. Tags in it are shown as text, and line breaks stay. */
export const textToMarkup = (text: string) =>
  text.replace(/[&<>"']/g, sign => `&#${sign.charCodeAt(0)};`).replace(/\r\n|\n/g, '<br>')

/** Returns the text of some markup, without its tags. */
export const markupToText = (markup: string | null) =>
  new DOMParser().parseFromString((markup ?? '').replace(/<br\s*\/?>/gi, ' '), 'text/html').body.textContent ?? ''
