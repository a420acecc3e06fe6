import { endpoints, photoUrl, type EndpointCall } from '../../api'
import { dateText } from '../../data/dates'
import { eventOf } from '../../data/events/events'
import { lessonsFor, staffVideos, volunteerVideos, type LessonVideo } from '../../data/raceday/learning'
import { dutyAt } from '../../data/raceday/staff'
import { createVisitKey, type WebVisit } from '../../data/raceday/web-visits'

const videoRecord = ({ title, cover, length }: LessonVideo) => ({
  title,
  video: '/uploads/run.mp4',
  video_image: photoUrl(cover),
  video_time: length,
})

/** An endpoint that returns the link to a web page. The link contains a key by which the page knows the user. */
const linkTo =
  (page: string, as: WebVisit['as']) =>
  ({ user, fields, request }: EndpointCall) => {
    const { event } = dutyAt(user.id, fields.match_id)
    return { link: new URL(`/h5/duty/${page}/${createVisitKey({ person: user.id, event, as })}`, request.url).href }
  }

/** Training and tests for staff and volunteers before a race. */
export default endpoints({
  'GET /addons/match/Combined/onlineTraining': () => staffVideos.map(videoRecord),
  'GET /addons/match/Combined/volunteerOnline': () => volunteerVideos.map(videoRecord),
  'GET /addons/match/Combined/onlineAssessment': linkTo('assessment', 'staff'),
  'GET /addons/match/Combined/volunteerAssessment': linkTo('assessment', 'volunteer'),
  'GET /addons/match/Combined/problemFeedback': linkTo('feedback', 'staff'),
  'GET /addons/match/match_vol_offline_train/list': ({ fields }) => ({
    rows: lessonsFor(eventOf(Number(fields.match_id)), Number(fields.type)).map(
      ({ title, from, to, address, place: [lng, lat], text }) => ({
        title,
        starttime: dateText(from),
        endtime: dateText(to).slice(11),
        address,
        address_lat: lat,
        address_lng: lng,
        content: text,
      }),
    ),
  }),
})
