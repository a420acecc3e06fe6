import { endpoints, paged, photoUrl, refuse, say, type Fields } from '../../api'
import { distance, mapWords, pointOf, type Place } from '../../map/ground'
import { addPosition, startTracking, type PositionSample, type TrackedWorkout } from '../../run-tracking'
import { createSpeechFile } from '../../speech'
import { dateText } from '../../data/dates'
import { personOf } from '../../data/people/people'
import { songLists } from '../../data/training/songs'
import { landmarkTexts } from '../../data/places/spots'
import { addWorkout, paceText, workouts, type WorkoutKindNumber } from '../../data/training/workouts'

/** By user id: the run, walk or ride that is under way. */
const workoutsUnderWay = new Map<number, TrackedWorkout>()

const NEAR_M = 600

const goalOf = ({ state, rarget }: Fields): PositionSample['goal'] => {
  const value = Number(rarget)
  if (!value) return undefined
  return state === '1' ? { kilometres: value } : state === '2' ? { seconds: value } : undefined
}

const kindOf = (text?: string): WorkoutKindNumber => (text === '3' ? 3 : text === '4' ? 4 : 2)

export default endpoints({
  'GET /api/v1/Outdoor/saveCoordinate': ({ user, fields }) => {
    const place: Place = [Number(fields.lng), Number(fields.lat)]
    if (!fields.lng || !fields.lat || !place.every(Number.isFinite)) refuse('定位数据不正确')
    if (fields.type === 'bind' || !workoutsUnderWay.has(user.id))
      workoutsUnderWay.set(user.id, startTracking(user.weight || 60))
    return addPosition(workoutsUnderWay.get(user.id)!, {
      place,
      seconds: Number(fields.time) || 0,
      goal: goalOf(fields),
    })
  },
  'POST /api/v1/Outdoor/saveHistory': ({ user, fields }) => {
    const kilometres = Number(fields.sports_num)
    const seconds = Number(fields.sports_timenum)
    if (!(kilometres > 0)) refuse('运动距离过短，无法保存')
    if (!(seconds > 0)) refuse('运动数据不完整')
    const { id } = addWorkout({
      person: user.id,
      title: fields.sports_name ?? '',
      kind: kindOf(fields.plate_type),
      kilometres,
      seconds,
      calories: Number(fields.sports_heats) || 0,
      pace: `${paceText(kilometres, seconds)}’’`,
      track: workoutsUnderWay.get(user.id)?.track ?? [],
      ended: new Date(),
    })
    workoutsUnderWay.delete(user.id)
    return say('保存成功', id)
  },
  'POST /api/v1/Outdoor/saveTreadmill': ({ user, fields }) => {
    const kilometres = Number(fields.sports_num) || 0
    const seconds = Number(fields.sports_timenum) || 0
    addWorkout({
      person: user.id,
      title: `跑步机 ${kilometres.toFixed(2)}公里`,
      kind: 2,
      kilometres,
      seconds,
      calories: Number(fields.sports_heats) || 0,
      pace: `${paceText(kilometres, seconds)}’’`,
      track: [],
      ended: new Date(),
    })
    return say('保存成功')
  },
  'GET /api/v1/Outdoor/share': ({ fields }) => {
    const workout = workouts.find(({ id }) => id === Number(fields.id)) ?? refuse('记录不存在')
    const { nickname, avatar } = personOf(workout.person) ?? refuse('记录不存在')
    return {
      coordinate: JSON.stringify(workout.track),
      duration: workout.seconds,
      user_name: nickname,
      create_date: dateText(workout.ended),
      kilometer: workout.kilometres.toFixed(2),
      avatar,
      pace: workout.pace,
      calories: workout.calories,
    }
  },
  'GET /api/v1/Outdoor/detail': ({ user }) => {
    const total = (kind: WorkoutKindNumber) =>
      workouts
        .filter(workout => workout.person === user.id && workout.kind === kind)
        .reduce((sum, { kilometres }) => sum + kilometres, 0)
    return { kilometer: { run_distance: total(2), foot_distance: total(3), cycling_distance: total(4) } }
  },

  'POST /api/v1/Outdoor/createVoice': async ({ fields: { title, per }, request }) => {
    if (!title) refuse('没有要播报的内容')
    return { filename: new URL(await createSpeechFile(title, per), request.url).href }
  },
  'GET /api/v1/Outdoor/getAttractions': async ({ fields: { location = '', per }, request }) => {
    const [lng = 0, lat = 0] = location.split(',').map(Number)
    const here = pointOf([lng, lat])
    const near = mapWords
      .filter(({ name, at }) => landmarkTexts[name] && distance(at, here) < NEAR_M)
      .sort((a, b) => distance(a.at, here) - distance(b.at, here))
    return Promise.all(
      near.map(async ({ name }) => ({
        type: 1,
        file_name: name,
        filename: new URL(await createSpeechFile(landmarkTexts[name]!, per), request.url).href,
      })),
    )
  },

  'GET /api/v1/kvra/Song/getSong': ({ fields }) =>
    paged(
      songLists.map(({ id, title, photo: name, songs }) => ({
        id,
        title,
        total: `${songs.length}首`,
        image: photoUrl(name),
      })),
      fields,
    ),
  'GET /api/v1/kvra/Song/getSongList': ({ fields }) => {
    const list = songLists.find(({ id }) => id === Number(fields.song_id)) ?? refuse('歌单不存在')
    return {
      songInfo: { title: list.title, image: photoUrl(list.photo) },
      data: list.songs.map(name => ({ path: `/uploads/songs/${name}.mp3` })),
    }
  },
})
