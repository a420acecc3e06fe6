import { endpoints, listOf, refuse, say } from '../../api'
import { toggleFavourite, dropAlbum, eventAlbums, removeShot, shotsIn, type Album } from '../../data/events/albums'
import { eventOf } from '../../data/events/events'

const ALL_ID = 1
const OWN_ID = 2
/** The id of an event's album is the id of the event plus this. */
const EVENT_ID_OFFSET = 1000

const idOf = (album: Album) => (album === 'all' ? ALL_ID : album === 'own' ? OWN_ID : EVENT_ID_OFFSET + album.id)
const albumOf = (id: string | number = ''): Album =>
  Number(id) === ALL_ID ? 'all' : Number(id) === OWN_ID ? 'own' : eventOf(Number(id) - EVENT_ID_OFFSET)

const extensionOf = (path = '') => path.split('.').at(-1) ?? ''

function albumRecord(person: number, album: Album) {
  const shots = shotsIn(person, album)
  const cover = shots[0]?.path ?? ''
  return {
    id: idOf(album),
    type: album === 'all' ? 'all' : album === 'own' ? 'user' : 'match',
    name: album === 'all' ? '全部' : album === 'own' ? '个人收藏' : album.title,
    cover_text: cover,
    ext: extensionOf(cover),
    num: shots.length,
  }
}

/**
 * The id of a photo within an album. It contains the album's id, so that the photo can be deleted from that album
 * alone.
 */
const idInAlbum = (shot: number, album: Album) => `${idOf(album)}-${shot}`

/** Photos and videos of people at events. */
export default endpoints({
  'POST /addons/match/photo_class/list': ({ user: { id } }) => ({
    rows: (['all', 'own', ...eventAlbums(id)] as const).map(album => albumRecord(id, album)),
  }),
  'POST /addons/match/photo_class/info': ({ user, fields, request }) => {
    const album = albumOf(fields.class_id)
    return {
      rows: shotsIn(user.id, album).map(({ id, path, time, isCollected }) => ({
        id: idInAlbum(id, album),
        photo_id: id,
        host: new URL(request.url).origin,
        url: path,
        ext: extensionOf(path),
        createtime: time,
        follow: Number(isCollected),
      })),
    }
  },
  'POST /addons/match/photo_class/delete': ({ user, fields }) => {
    dropAlbum(user.id, albumOf(fields.class_id))
    return say('删除成功')
  },
  'POST /addons/match/photo/delete': ({ user, fields }) => {
    const places = listOf(fields.photo_id)
    if (!places.length) refuse('请选择照片')
    for (const place of places) {
      const [album, shot] = place.split('-')
      removeShot(user.id, Number(shot), albumOf(album))
    }
    return say('删除成功')
  },
  'POST /addons/match/photo/collect_toggle': ({ user, fields }) =>
    say(toggleFavourite(user.id, Number(fields.photo_id)) ? '图片收藏成功!' : '已取消收藏'),
})
