import { Hono } from 'hono'
import { recordOf } from '../api'
import { dateText } from '../data/dates'
import { events } from '../data/events/events'
import { people } from '../data/people/people'
import { cabinetScreens, raceSigns } from './codes'
import { dutyForms } from './duty'
import { dutyChat } from './duty-chat'
import { entrantForm } from './entrant-form'
import { settingsGuide } from './guide'
import { meetingPage } from './meeting'
import { questionsPage } from './questions'
import { walkPage } from './walk'

/** Web pages of the mock server, which the app shows inside itself. */
export const web = new Hono()
  .route('/duty', dutyForms)
  .get('/walk', c => {
    // The app opens this page with a record in `data`. A shared link only has the event's `id`.
    const { id, token } = recordOf(c.req.query('data'))
    const user = people.find(person => person.token === token)
    const event = events.find(event => event.id === Number(id ?? c.req.query('id')))
    return event ? c.html(walkPage(event, user)) : c.notFound()
  })
  .get('/meeting', c => {
    const { id } = recordOf(c.req.query('data'))
    const event = events.find(event => event.id === Number(id))
    return event?.meeting ? c.html(meetingPage(event)) : c.notFound()
  })
  .get('/cabinets', c => c.html(cabinetScreens()))
  .get('/questions', c => {
    const event = events.find(({ id }) => id === Number(c.req.query('id')))
    return event ? c.html(questionsPage(event)) : c.notFound()
  })
  .get('/race-signs', c => c.html(raceSigns()))
  .get('/calendar/:file', c => {
    const event = events.find(({ id }) => id === parseInt(c.req.param('file')))
    if (!event) return c.notFound()
    const start = dateText(event.start).replace(/[-:]/g, '').replace(' ', 'T')
    const lines = [
      'BEGIN:VCALENDAR',
      'VERSION:2.0',
      'PRODID:quenlo',
      'BEGIN:VEVENT',
      `UID:${event.id}@quenlo`,
      `DTSTART:${start}00`,
      `SUMMARY:${event.title}`,
      `LOCATION:${event.place}`,
      'END:VEVENT',
      'END:VCALENDAR',
    ]
    return c.body(lines.join('\r\n'), 200, { 'content-type': 'text/calendar; charset=utf-8' })
  })

export const forms = new Hono().get('/*', c => c.html(entrantForm(recordOf(recordOf(c.req.query('data')).formdata))))

/**
 * Always sends the guide to the phone's settings. The address names the page behind a "#", and browsers don't send that
 * part.
 */
export const guides = new Hono().get('/*', c => c.html(settingsGuide))

/** The page of the race chat. Its messages have endpoints in endpoints/raceday/chat.ts. */
export const raceChat = new Hono().get('/index/index', c => c.html(dutyChat))
