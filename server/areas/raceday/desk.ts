import { endpoints, photo } from '../../frame'
import { dateText } from '../../world/dates'
import { stageOf } from '../../world/raceday/races'
import { ownRunner } from '../../world/raceday/runners'

const STATUS = { coming: 0, rollCall: 1, running: 3, over: 4 }

/** A runner's own desk at a race. */
export default endpoints({
  // The home tab announces a race that is under way.
  'GET /addons/match/Player/matchInfo': ({ user, fields: { match_id } }) => {
    const { entry } = ownRunner(user.id, { match: match_id })
    const { event, group } = entry
    return {
      match_id: event.id,
      match_title: event.title,
      game_status: STATUS[stageOf(event)],
      game_start_time: dateText(event.start),
      images: photo(event.photo),
      batch_id: group.id,
      batch_name: group.title,
      distance: group.kilometres,
      player_id: entry.id,
      number: entry.number,
    }
  },
})
