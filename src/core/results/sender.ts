/** Data that the servers send in reply to a result. */
export interface SaveReply {
  /** On how many days the user has taken part, in all and in a row. Only for activities that count days. */
  userClockIn?: { clock_in_num: number; cur_even_clock_in_num: number }
  /** Id of the record that the servers have made of the result. */
  id?: number
  /** When the servers saved the result, in Unix seconds. */
  time?: number
}

/** The data of a result, all as text. The names of the fields depend on the kind of result. */
export type ResultTexts = Record<string, string | undefined>

/** How a kind of result is sent to the servers. */
export interface ResultSender {
  /** Whether the video of the result has to be uploaded before the result is sent. */
  isFilmed?: true
  /**
   * Whether the servers measure the distance or steps of the workout. They can do so for only one workout at a time. So
   * the result isn't sent while a workout is recorded, unless the page of the result is open.
   */
  isMeasured?: true
  /**
   * Runs before the result is sent. Returns the data to send, or undefined if the result is not to be saved.
   * `checkTurn` throws if a workout is being recorded or another user has signed in meanwhile: call it after each
   * `await`.
   */
  prepare?(told: ResultTexts, checkTurn: () => Promise<void>): Promise<ResultTexts | undefined>
  save(told: ResultTexts): Promise<SaveReply | null | undefined>
  /**
   * Returns what the servers have counted for the user, such as the calories burnt so far. After a lost reply, a change
   * shows that the result has arrived, so that it isn't sent twice.
   */
  mark(told: ResultTexts): Promise<unknown>
  /**
   * Returns whether a change in what the servers have counted comes from this result. Without this function, any change
   * shows that the result has arrived.
   */
  isSeen?(before: ServerFigures, now: ServerFigures | null, told: ResultTexts): boolean
  /**
   * Message to the user once the result is saved, by default 保存成功. If empty, there is a message only after an earlier
   * failure.
   */
  words?: string
  /**
   * Whether the result counts for the day on which it reaches the servers. It should then reach them on the day of the
   * training.
   */
  isOfToday?(told: ResultTexts): boolean
  /** The purpose with which the result is sent again if the servers refuse it. */
  instead?: 'history'
}

/**
 * Figures of the user on the servers, such as the calories burnt so far. If a reply gets lost, they show whether the
 * result has arrived.
 */
export interface ServerFigures {
  heats?: number
  /** How many of the user's latest saved results look like the one to be sent. */
  alike?: number
  /** Ids of the user's latest saved results that look like the one to be sent. */
  ids?: number[]
  steps?: number
  time?: number
}
