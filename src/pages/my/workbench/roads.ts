export interface RoadClosure {
  id: number
  road_name: string
  lock_time_text: string
  cfm_lock_time_text: string
  cfm_unlock_time_text: string
  /** State of the road: 0 to be closed, 1 and 2 closed, 3 may be opened again, 4 open. */
  status: number | string
  lng: number | string
  lat: number | string
}

/** A road is `released` once the last runner has come by. */
export const ROAD_STATUS = { due: 0, closed: 1, released: 3, open: 4 }

const stamp = (name: string) => `/static/my/workbench/${name}.png`
const waiting = { stamp: stamp('yifeng'), action: '等待解封指令', waits: true }

const looks = [
  { stamp: stamp('daifeng'), action: '封锁', waits: false },
  waiting,
  waiting,
  { stamp: stamp('yifeng'), action: '解封', waits: false },
  { stamp: stamp('jiefeng'), action: '', waits: false },
]
export const lookOfRoad = ({ status }: RoadClosure) => looks[Number(status)] ?? waiting

/**
 * Times of a road, with their labels: when it was to be closed, was closed and was opened again. Missing times are left
 * out.
 */
export const timesOfRoad = (road: RoadClosure) =>
  [
    ['计划封锁时间：', road.lock_time_text],
    ['完成封锁时间：', road.cfm_lock_time_text],
    ['完成解锁时间：', Number(road.status) === ROAD_STATUS.open ? road.cfm_unlock_time_text : '-'],
  ].filter(([, time]) => time && time !== '-')
