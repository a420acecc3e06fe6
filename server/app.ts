import { Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { cors } from 'hono/cors'
import { BadRequestError, serve, type EndpointTable } from './api'
import { map } from './map'
import { rulesPdfs } from './rules-pdf'
import { pictures } from './pictures'
import { forms, guides, raceChat, web } from './web'
import { personalDataLists } from './web/lists'
import { sharedWorkoutPage } from './web/workout'
import { MAX_FILE_BYTES } from './data/files'

const endpointTables = import.meta.glob<EndpointTable>('./endpoints/*/*.ts', { eager: true, import: 'default' })
const answer = serve(Object.values(endpointTables))

/** A request may contain a file of the largest size, and 1 MB of other fields. */
const MAX_BODY_BYTES = MAX_FILE_BYTES + 2 ** 20

export const app = new Hono()
  // A released app comes from another host, so its requests need CORS.
  .use(cors({ origin: '*', exposeHeaders: ['__token__'] }))
  .use(bodyLimit({ maxSize: MAX_BODY_BYTES, onError: c => c.text('文件过大', 413) }))
  .route('/h5', web)
  .route('/mls-form', forms)
  .route('/pedvia', guides)
  .route('/webim', raceChat)
  .route('/map', map)
  .route('/share/app', personalDataLists)
  .route('/share', sharedWorkoutPage)
  .route('/uploads/papers', rulesPdfs)
  .route('/uploads', pictures)
  .all('*', c => answer(c.req.raw))
  .onError((error, c) => {
    if (error instanceof BadRequestError) return c.text('请求格式不正确', 400)
    throw error
  })
