import { Hono } from 'hono'
import { html } from 'hono/html'
import { addTestScore, PASS_MARK } from '../data/raceday/volunteering'
import { visitBy } from '../data/raceday/web-visits'
import { pageLayout } from './layout'

interface Question {
  text: string
  answers: string[]
  right: number
}

const QUESTIONS: Record<'staff' | 'volunteer', Question[]> = {
  staff: [
    { text: '有选手倒地、没有反应，先做什么？', answers: ['拍照上报', '呼救并取AED', '扶他坐起来'], right: 1 },
    { text: '什么时候可以解封道路？', answers: ['最后一名选手通过时', '交警催促时', '收到解封指令时'], right: 2 },
    { text: '要离开岗位十分钟，应该？', answers: ['先提交离岗申请', '和旁边的人说一声', '快去快回'], right: 0 },
    { text: '上报违规至少要写清什么？', answers: ['选手姓名', '号码和经过', '天气'], right: 1 },
  ],
  volunteer: [
    { text: '递水时手应该怎么放？', answers: ['握紧杯口', '举过头顶', '摊开手掌托住杯子'], right: 2 },
    { text: '选手问路，你不确定，应该？', answers: ['猜一个方向', '请他稍等，问小队长', '让他跟着别人跑'], right: 1 },
    { text: '看到选手抽筋，应该？', answers: ['联系最近的医疗点', '让他继续走', '自己给他吃药'], right: 0 },
    { text: '比赛结束后，纸杯？', answers: ['留给环卫', '推到草丛里', '收进垃圾袋带走'], right: 2 },
  ],
}
const TITLES = { staff: '工作人员岗前考核', volunteer: '志愿者通用知识' }

const expiredLink = pageLayout(
  '链接已失效',
  html`<h1>链接已失效</h1>
    <p>请回到应用重新打开。</p>`,
)

/** The web forms for staff and volunteers of a race: a test, and feedback. */
export const dutyForms = new Hono()
  .get('/assessment/:key', c => {
    const visit = visitBy(c.req.param('key'))
    if (!visit) return c.html(expiredLink, 404)
    return c.html(
      pageLayout(
        '在线考核',
        html`<h1>${TITLES[visit.as]}</h1>
          <p>${visit.event.title}，${PASS_MARK}分通过，可以重考。</p>
          <form method="post">
            ${QUESTIONS[visit.as].map(
              ({ text, answers }, at) =>
                html`<label
                  >${at + 1}. ${text}<select name="${at}" required>
                    <option value="">请选择</option>
                    ${answers.map((answer, index) => html`<option value="${index}">${answer}</option>`)}
                  </select></label
                >`,
            )}
            <button class="btn">交卷</button>
          </form>`,
      ),
    )
  })
  .post('/assessment/:key', async c => {
    const visit = visitBy(c.req.param('key'))
    if (!visit) return c.html(expiredLink, 404)
    const answers = await c.req.parseBody()
    const questions = QUESTIONS[visit.as]
    const right = questions.filter(({ right }, at) => answers[at] === String(right)).length
    const score = Math.round((right / questions.length) * 100)
    addTestScore({ person: visit.person, event: visit.event, title: TITLES[visit.as], score })
    return c.html(
      pageLayout(
        '考核结果',
        html`<h1>${score}分，${score >= PASS_MARK ? '通过了' : '还差一点'}</h1>
          <p>答对${right}题，共${questions.length}题。</p>
          <form><button class="btn">再考一次</button></form>`,
      ),
    )
  })
  .get('/feedback/:key', c => {
    const visit = visitBy(c.req.param('key'))
    if (!visit) return c.html(expiredLink, 404)
    return c.html(
      pageLayout(
        '问题反馈',
        html`<h1>哪里可以更好？</h1>
          <p>${visit.event.title}</p>
          <form method="post">
            <label
              >方面
              <select name="about">
                ${['岗位安排', '物资', '通讯', '餐饮', '其他'].map(name => html`<option>${name}</option>`)}
              </select></label
            >
            <label>具体情况<input name="words" maxlength="200" required placeholder="说说发生了什么" /></label>
            <button class="btn">提交</button>
          </form>`,
      ),
    )
  })
  .post('/feedback/:key', c =>
    c.html(
      visitBy(c.req.param('key'))
        ? pageLayout(
            '已收到',
            html`<h1>已收到，谢谢</h1>
              <p>赛后复盘会上，每一条都会读到。</p>`,
          )
        : expiredLink,
    ),
  )
