import { endpoints, photoUrl, refuse, replyWithBody } from '../../api'
import { dateText, dayOf } from '../../data/dates'
import { categories, countMedals, levelsOf, medals, medalsOf, type Medal } from '../../data/training/medals'

const wonPicture = (look: string) => photoUrl(`medal-${look}`)
/** A medal that the user hasn't won yet has no colour. */
const aheadPicture = (look: string) => photoUrl(`medal-${look.replace(/-\w+$/, '')}`)
const pictures = ({ look }: Medal) => ({ icon_image: aheadPicture(look), icon_image_on: wonPicture(look) })

/** These endpoints send their data in `msg`. */
const inMessage = (rows: object[]) => replyWithBody({ code: 1, msg: rows, data: null })

export default endpoints({
  'POST /api/v1/my/Medal/mycount': ({ user }) => inMessage([{ num: countMedals(user.id) }]),
  'POST /api/v1/my/Medal/category': () => inMessage(categories),
  'GET /api/v1/my/Medal/list': ({ user, fields }) => {
    const all = medalsOf(user.id).filter(({ medal }) => medal.category === Number(fields.cid))
    const groups = [...new Set(all.map(({ medal }) => medal.group))]
    return inMessage(
      groups.map(ctitle => ({
        ctitle,
        data: all
          .filter(({ medal }) => medal.group === ctitle)
          .map(({ medal, earned }) => ({ id: medal.id, isget: Number(!!earned), ...pictures(medal) })),
      })),
    )
  },
  // The tapped medal comes first, then the others of its group.
  'GET /api/v1/my/Medal/detail': ({ user, fields }) => {
    const tapped = medals.find(({ id }) => id === Number(fields.id)) ?? refuse('没有这枚奖章')
    const group = medalsOf(user.id).filter(
      ({ medal }) => medal.category === tapped.category && medal.group === tapped.group,
    )
    const at = group.findIndex(({ medal }) => medal === tapped)
    return inMessage(
      [...group.slice(at), ...group.slice(0, at)].map(({ medal, earned }) => ({
        is_icon: Number(!!earned),
        title: medal.title,
        remark: medal.words,
        createtime: earned ? dateText(earned) : '',
        ...pictures(medal),
      })),
    )
  },
  'GET /api/v1/my/Medal/mylist': ({ user }) =>
    inMessage(medalsOf(user.id).flatMap(({ medal, earned }) => (earned ? [{ id: medal.id, ...pictures(medal) }] : []))),
  'POST /api/v1/my/my_medal/index': ({ user }) =>
    levelsOf(user.id).map(({ grade, title, kcal, look, reached }) => ({
      title,
      grade,
      date: reached ? dayOf(reached) : '',
      calories: kcal,
      medal_image: wonPicture(look),
      medal_image_off: aheadPicture(look),
      medal_image_s: photoUrl(`level-${grade}`),
      medal_image_off_s: photoUrl(`level-${grade}-off`),
    })),
})
