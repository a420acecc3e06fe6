import type { Component } from 'vue'
import Camera from '~icons/ph/camera'
import Photo from '~icons/ph/image'
import { toast } from '@/platform/dialogs'
import { pickFiles } from '@/platform/pick'
import { oneAtATime } from '@/ui/actions/guards'
import { createPictureMessage, type MessageBody } from './message'

/** A button to send another kind of message, such as a picture. */
export interface ChatTool {
  name: string
  icon: Component
  act(): unknown
}

/** Sends pictures from the camera and from the album. */
export function pictureTools(say: (message: MessageBody) => void): ChatTool[] {
  const send = oneAtATime(async (camera?: 'back') => {
    for (const path of await pickFiles({ count: camera ? 1 : 9, camera })) {
      const picture = await createPictureMessage(path)
      if (picture) say(picture)
      else toast('有图片打不开，没有发送')
    }
  })
  return [
    { name: '拍摄', icon: Camera, act: () => send('back') },
    { name: '照片', icon: Photo, act: () => send() },
  ]
}
