/** What people wrote, as markup: what looks like a tag stays text, and lines break where they did. */
export const textToMarkup = (text: string) =>
  text.replace(/[&<>"']/g, sign => `&#${sign.charCodeAt(0)};`).replace(/\r\n|\n/g, '<br>')
