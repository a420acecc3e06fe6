import { Hono } from 'hono'
import { serve, type Endpoints } from './frame'

const areas = import.meta.glob<Endpoints>('./areas/*.ts', { eager: true, import: 'default' })
const answer = serve(Object.values(areas))

export const app = new Hono()

app.all('*', c => answer(c.req.raw))
