import { html } from 'hono/html'
import type { HtmlEscapedString } from 'hono/utils/html'

/** The HTML around all web pages of the mock server. */
export const pageLayout = (title: string, body: HtmlEscapedString | Promise<HtmlEscapedString>) =>
  html`<!doctype html>
    <html lang="zh-CN">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>${title}</title>
      ${styles}
      <body>
        ${body}
      </body>
    </html>`

export interface LinkRow {
  text: string
  note: string
  /** Sent to the app when the user taps the row. */
  message: object
}

/** The rows of a web page inside the app, and a button that leads back. A tap on a row sends its message to the app. */
export const linkRows = (rows: LinkRow[]) =>
  html` <section>
      ${rows.map(
        ({ text, note, message }) =>
          html`<button data-message="${JSON.stringify(message)}">${text}<small>${note}</small></button>`,
      )}
    </section>
    <button class="btn" data-message='{"action":"navigateBack"}'>知道了</button>
    <script>
      // If the page was opened by a shared link, there is no app around it.
      document.body.classList.toggle('outside', parent === window)
      document.addEventListener('click', event => {
        const button = event.target.closest('[data-message]')
        if (button) parent.postMessage([JSON.parse(button.dataset.message)], '*')
      })
    </script>`

const styles = html`<style>
  body {
    margin: 0;
    padding: 16px 16px 32px;
    background: #f3f6fb;
    color: #0e1c3f;
    font:
      15px/1.5 -apple-system,
      'PingFang SC',
      'Noto Sans CJK SC',
      sans-serif;
  }
  img {
    display: block;
    width: 100%;
    aspect-ratio: 16 / 9;
    object-fit: cover;
    border-radius: 16px;
  }
  h1 {
    margin: 16px 0 4px;
    font-size: 22px;
  }
  p,
  small {
    margin: 0;
    color: #56627f;
  }
  :is(section, form, ol) {
    margin: 16px 0;
    border-radius: 16px;
    background: #fff;
    overflow: hidden;
  }
  button {
    width: 100%;
    border: 0;
    background: none;
    color: inherit;
    font: inherit;
    text-align: left;
  }
  section button {
    min-height: 64px;
    padding: 8px 16px;
  }
  section button + button {
    border-top: 1px solid #e6ecf6;
  }
  ol {
    padding: 8px 16px 8px 36px;
  }
  li {
    padding: 8px 0;
  }
  form {
    padding: 16px;
  }
  label {
    display: grid;
    gap: 8px;
    margin-bottom: 16px;
  }
  :is(input, select) {
    height: 48px;
    box-sizing: border-box;
    padding: 0 12px;
    border: 1px solid #e6ecf6;
    border-radius: 10px;
    background: none;
    font: inherit;
  }
  small {
    display: block;
    font-size: 13px;
  }
  .btn {
    height: 52px;
    border-radius: 26px;
    background: #165fe8;
    color: #fff;
    font-size: 17px;
    font-weight: 700;
    text-align: center;
  }
  .outside button {
    display: none;
  }
</style>`
