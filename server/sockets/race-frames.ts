/** The frames between runners' phones and a race. Each is a JSON text, and uses the address of the chat. */

export interface RunnerIds {
  player_id: number | string
  user_id?: number
}

/** What a runner's phone reports during a race. Some pages send neither a position nor a heart rate. */
export interface RaceReport extends RunnerIds {
  client_id?: string
  /** In kilometres: 0 at first, then a text with two decimals. */
  distance: number | string
  /** Time per kilometre, such as 5'30''. */
  speed: string
  /** In kilocalories. */
  consume: number | string
  /** The altitude, the ascent (`rise`) and the descent (`falling`) are in metres. */
  altitude: number
  rise: number
  falling: number
  lng?: number | ''
  lat?: number | ''
  /** Beats a minute. */
  heartRate?: number | ''
}

export type RaceFrameToServer = { version: 'v1'; module: 'sports'; type: 'match'; platform: 'app' } & (
  | /** The first frame of every connection: it says who reports. */ {
      classAndAction: 'Websocket::connect'
      data: RunnerIds & { token: string }
    }
  | { classAndAction: 'Websocket::match'; data: RaceReport }
)

/**
 * The reply to a frame. Reports are only replied to if the first frame has proved whose runner it is. Without a reply,
 * the app takes the connection for dead.
 */
export interface RaceFrameToApp {
  client_id: string
  data?: {
    /** Time since the start or, for those who have finished, until the finish. */
    time: { hour: number; minute: number; second: number }
    /** Whether the runner's finish has been recorded, from any of their phones. */
    finished?: boolean
  }
}
