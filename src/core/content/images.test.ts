import { expect, test, vi } from 'vitest'
import { config } from '../config'
import { oss } from './images'

vi.stubGlobal('devicePixelRatio', 2)
config.cdnurl = 'https://store.example'

test.each([
  [oss('/uploads/a.png'), 'https://store.example/uploads/a.png'],
  [oss('uploads/a.png', 100), 'https://store.example/uploads/a.png?x-oss-process=image/resize,m_mfit,w_200'],
  [
    oss('https://store.example/a.png', 35, 35, 2, 'avatar', 'png'),
    'https://store.example/a.png?x-oss-process=image/resize,m_fill,w_70,h_70/format,png',
  ],
  [oss('https://elsewhere.example/a.png', 100), 'https://elsewhere.example/a.png'],
  [oss('blob:http://localhost/1', 100), 'blob:http://localhost/1'],
  [oss('/uploads/跑步 (1).png'), 'https://store.example/uploads/跑步%20%281%29.png'],
  [oss(null, 35, 35, 2, 'avatar'), '/static/head.png'],
  [oss({ url: '/a.png' } as unknown as string, 35, 35, 2, 'avatar'), '/static/head.png'],
  [oss(''), expect.stringMatching(/^data:image/)],
])('returns the address of a picture in the right size: %s', (address, expected) => expect(address).toEqual(expected))
