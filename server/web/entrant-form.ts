import { html } from 'hono/html'
import type { Fields } from '../api'
import { pageLayout } from './layout'

const SIZES = ['S', 'M', 'L', 'XL']

/** A form that an online event adds to its sign-up page. The app passes the answers back to that page. */
export const entrantForm = ({ size = 'M', words = '' }: Fields) =>
  pageLayout(
    '填写报名信息',
    html`<h1>填写报名信息</h1>
      <p>印在你的电子号码布上。</p>
      <form>
        <label
          >完赛衫尺码
          <select name="size">
            ${SIZES.map(name => html`<option ${name === size ? 'selected' : ''}>${name}</option>`)}
          </select></label
        >
        <label>给自己的一句话<input name="words" maxlength="12" required value="${words}" /></label>
        <button class="btn">填好了</button>
      </form>
      <script>
        document.querySelector('form').addEventListener('submit', event => {
          event.preventDefault()
          const formdata = Object.fromEntries(new FormData(event.target))
          const data = { url: '/pages/onlineMarathon/completeSign', formdata }
          parent.postMessage([{ action: 'navigateBack', data }], '*')
        })
      </script>`,
  )
