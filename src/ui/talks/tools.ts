import type { Component } from 'vue'
import Camera from '~icons/ph/camera'
import Photo from '~icons/ph/image'
import { pick } from '@/platform/pick'
import { once } from '@/ui/actions/guards'
import { pictureFrom, type Content } from './message'

/** Another way to say something. */
export interface TalkTool {
  name: string
  icon: Component
  act(): unknown
}

/** Sends pictures from the camera and from the album. */
export function pictureTools(say: (message: Content) => void): TalkTool[] {
  const send = once(async (camera?: 'back') => {
    for (const path of await pick({ count: camera ? 1 : 9, camera })) say(await pictureFrom(path))
  })
  return [
    { name: '拍摄', icon: Camera, act: () => send('back') },
    { name: '照片', icon: Photo, act: () => send() },
  ]
}
