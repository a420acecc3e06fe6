import { endpoints } from '../../frame'
import { eventOf } from '../../world/events/events'
import { unreadAt } from '../../world/raceday/chat'

/** What staff and runners of a race say to each other. */
export default endpoints({
  'GET /webim/message/getNum': ({ user, fields: { match_id } }) => unreadAt(user.id, eventOf(Number(match_id))),
})
