import { Hono } from 'hono'
import { html } from 'hono/html'
import { cityLatitude, pointOf } from '../map/ground'
import { dateText, durationText } from '../data/dates'
import { personOf, type Person } from '../data/people/people'
import type { Workout } from '../data/training/workouts'
import { workouts } from '../data/training/workouts'

/** The points of the track, scaled to a box of 300 by 200. */
function trackPoints({ track }: Workout) {
  const wide = (at: number) => Math.cos((at * Math.PI) / 180)
  // `pointOf` converts degrees as in the sample city. Elsewhere, a degree of longitude has another length.
  const narrow = wide(track[0]?.[1] ?? cityLatitude) / wide(cityLatitude)
  const points = track.map(pointOf).map(([east, north]) => [east * narrow, north] as const)
  const [east, north] = [points.map(([x]) => x), points.map(([, y]) => y)]
  const [left, top] = [Math.min(...east), Math.max(...north)]
  const [width, height] = [Math.max(...east) - left, top - Math.min(...north)]
  const scale = Math.min(300 / width, 200 / height, 1)
  return points
    .map(([x, y]) => [(x - left - width / 2) * scale + 150, (top - y - height / 2) * scale + 100])
    .map(([x, y]) => `${x!.toFixed(1)},${y!.toFixed(1)}`)
}

function workoutPage(workout: Workout, { nickname, avatar }: Person) {
  const points = trackPoints(workout)
  const [x, y] = points.at(-1)?.split(',') ?? []
  return html`<!doctype html>
    <html lang="zh-CN">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>${workout.title}</title>
      ${styles}
      ${
        x &&
        html`<svg viewBox="-30 -30 360 260">
          <polyline
            points="${points.join(' ')}"
            fill="none"
            stroke="#009dff"
            stroke-width="5"
            stroke-linecap="round"
            stroke-linejoin="round"
          />
          <circle cx="${x}" cy="${y}" r="7" fill="#165fe8" stroke="#fff" stroke-width="3" />
        </svg>`
      }
      <main>
        <img src="${avatar}" alt="" />
        <b>${nickname}</b><small>${dateText(workout.ended)}</small>
        <h1>${workout.kilometres.toFixed(2)} <small>公里</small></h1>
        <div>
          <span><small>平均配速</small><b>${workout.pace.replaceAll('’', "'")}</b></span>
          <span><small>用时</small><b>${durationText(workout.seconds)}</b></span>
          <span><small>消耗(千卡)</small><b>${workout.calories}</b></span>
        </div>
      </main>
    </html>`
}

/** The page that friends see of a shared workout. */
export const sharedWorkoutPage = new Hono().get('/outdoor/index.html', c => {
  const id = c.req.query('id')
  // The link has the workout's id behind a "#", which the browser doesn't send. This script puts it into the query.
  if (!id) return c.html('<script>location.replace("?id=" + parseInt(location.hash.split("id=")[1]))</script>')
  const workout = workouts.find(workout => workout.id === Number(id))
  const person = personOf(workout?.person)
  return workout && person ? c.html(workoutPage(workout, person)) : c.notFound()
})

const styles = html`<style>
  body {
    margin: 0;
    color: #0e1c3f;
    font:
      15px/1.5 -apple-system,
      'PingFang SC',
      'Noto Sans CJK SC',
      sans-serif;
  }
  svg {
    display: block;
    width: 100%;
    background: #eaf1fc;
  }
  main {
    padding: 20px 16px 32px;
  }
  img {
    width: 44px;
    border-radius: 50%;
    float: left;
    margin-right: 12px;
  }
  small {
    display: block;
    color: #56627f;
  }
  h1 {
    margin: 24px 0;
    font-size: 72px;
    font-style: italic;
    line-height: 1;
  }
  h1 small {
    display: inline;
    font-size: 17px;
    font-style: normal;
  }
  div {
    display: flex;
    justify-content: space-between;
  }
  div b {
    font-size: 22px;
  }
</style>`
