import { openPlace } from '@/platform/map-apps'

/** Default values of a training that people attend in person. */
export const BLANK_LESSON = {
  title: '',
  starttime: '',
  endtime: '',
  address: '',
  address_lat: 0 as number | string,
  address_lng: 0 as number | string,
  /** HTML. */
  content: '',
}
export type Lesson = typeof BLANK_LESSON

export const openLessonPlace = ({ address, address_lat, address_lng }: Lesson) =>
  openPlace({ latitude: Number(address_lat), longitude: Number(address_lng), name: address })
