import { html } from 'hono/html'
import { pageLayout } from './layout'

const STEPS = [
  ['允许始终定位', '设置 > 应用 > Quenlo体育 > 权限 > 位置信息 > 始终允许'],
  ['关闭电池优化', '设置 > 电池 > 电池优化 > 所有应用 > Quenlo体育 > 不优化'],
  ['允许后台活动', '手机管家 > 应用启动管理 > Quenlo体育 > 手动管理 > 三项全部打开'],
  ['锁住 Quenlo体育', '打开最近任务，在 Quenlo体育 的卡片上向下拉，出现小锁即可'],
] as const

/** Explains the settings by which a phone doesn't close the app during a run. */
export const settingsGuide = pageLayout(
  '运动设置',
  html`<h1>出发前的四步</h1>
    <p>手机品牌不同，菜单的名字会有一点差别。</p>
    <ol>
      ${STEPS.map(([name, way]) => html`<li>${name}<small>${way}</small></li>`)}
    </ol>`,
)
