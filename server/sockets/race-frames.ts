/** What travels between a race and its runners: JSON texts, one a frame, over the address of the chat. */

export interface Runner {
  player_id: number | string
  user_id?: number
}

/** How far a runner is; some screens know no position and no heart rate. */
export interface RaceReport extends Runner {
  client_id?: string
  /** In kilometres: 0 at first, then a text with two decimals. */
  distance: number | string
  /** A kilometre takes so long, such as 5'30''. */
  speed: string
  /** In kilocalories. */
  consume: number | string
  /** These are in metres. */
  altitude: number
  rise: number
  falling: number
  lng?: number | ''
  lat?: number | ''
  /** Beats a minute. */
  heartRate?: number | ''
}

export type RaceFrameToServer = { version: 'v1'; module: 'sports'; type: 'match'; platform: 'app' } & (
  | /** First on every connection: it says who reports. */ {
      classAndAction: 'Websocket::connect'
      data: Runner & { token: string }
    }
  | { classAndAction: 'Websocket::match'; data: RaceReport }
)

/** Answers every frame: a connection over which nothing comes back is taken for dead. */
export interface RaceFrameToApp {
  client_id: string
  data?: {
    /** Since the start; of who has finished, until then. */
    time: { hour: number; minute: number; second: number }
    /** The race has this runner's finish, from whichever phone. */
    finished?: boolean
  }
}
