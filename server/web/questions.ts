import { html } from 'hono/html'
import type { CityEvent } from '../data/events/events'
import { pageLayout } from './layout'

const QUESTIONS = {
  '赛道指引清楚吗？': ['很清楚', '有几处不清楚', '跑错过路'],
  '补给够吗？': ['够', '后半程不够', '没赶上'],
  '明年还来吗？': ['来', '看情况', '不来了'],
}

/** The questions to the runners after an event. */
export const questionsPage = ({ title }: CityEvent) =>
  pageLayout(
    '赛后反馈',
    html`<h1>${title}</h1>
      <p>三个问题，半分钟。您的回答会让下一场更好。</p>
      <form>
        ${Object.entries(QUESTIONS).map(
          ([question, answers]) =>
            html`<label
              >${question}
              <select required>
                <option value="">请选择</option>
                ${answers.map(answer => html`<option>${answer}</option>`)}
              </select></label
            >`,
        )}
        <label>还想说的<input maxlength="200" placeholder="可不填" /></label>
        <button class="btn">提交</button>
      </form>
      <script>
        document.querySelector('form').addEventListener('submit', event => {
          event.preventDefault()
          event.target.innerHTML = '<b>谢谢，我们收到了。</b>'
        })
      </script>`,
  )
