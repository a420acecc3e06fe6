/** What the servers reply to a result. */
export interface Saved {
  /** On how many days the user has taken part, in all and in a row. Only for activities that count days. */
  userClockIn?: { clock_in_num: number; cur_even_clock_in_num: number }
  /** Id of the record that the servers have made of the result. */
  id?: number
  /** When the servers saved the result, in Unix seconds. */
  time?: number
}

/** The data of a result, all as text. The names depend on what it was done for. */
export type ResultTexts = Record<string, string | undefined>

/** How a kind of result is sent to the servers. */
export interface Way {
  /** Its film has to be uploaded before it. */
  isFilmed?: true
  /**
   * The servers measure its distance or steps, and can do so for only one workout at a time. So the result isn't sent
   * while a workout is recorded, unless its page is open.
   */
  isMeasured?: true
  /**
   * Runs before the result is sent. Returns the data to send, or undefined if the result is not to be saved.
   * `checkTurn` throws if a workout is being recorded or another user has signed in meanwhile: call it after each wait.
   */
  prepare?(told: ResultTexts, checkTurn: () => Promise<void>): Promise<ResultTexts | undefined>
  save(told: ResultTexts): Promise<Saved | null | undefined>
  /**
   * The user's figures at the servers that a new result changes, such as the calories burnt so far. After a lost reply
   * they tell whether it has arrived, so that it is not sent twice.
   */
  mark(told: ResultTexts): Promise<unknown>
  /** Whether this result is what has changed the figures. Without this function, any change counts. */
  isSeen?(before: Figures, now: Figures | null, told: ResultTexts): boolean
  /** Message to the user once it is saved, by default 保存成功. If empty, there is one only after an earlier failure. */
  words?: string
  /** Whether it counts for the day on which it arrives, so that it should arrive on the day on which it was done. */
  isOfToday?(told: ResultTexts): boolean
  /** The purpose with which it is sent instead if the servers refuse it. */
  instead?: 'history'
}

/** The user's figures at the servers. */
export interface Figures {
  heats?: number
  /** How many of the latest efforts look like the result, and their ids. */
  alike?: number
  ids?: number[]
  steps?: number
  time?: number
}
