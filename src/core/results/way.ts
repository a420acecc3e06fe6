/** What the servers answer. */
export interface Saved {
  /** The days so far, where they are counted. */
  userClockIn?: { clock_in_num: number; cur_even_clock_in_num: number }
  /** Of the record. */
  id?: number
  /** When they took it, in Unix seconds. */
  time?: number
}

/** What is known of a result, as texts. */
export type ResultTexts = Record<string, string | undefined>

/** How a result reaches the servers. */
export interface Way {
  /** Its film has to be there before it. */
  isFilmed?: true
  /** The servers measure it, which they do for one at a time: it waits until nobody runs. */
  isMeasured?: true
  /**
   * What has to happen before it is sent. Answers what is told of it then, and nothing where it is not to be saved.
   * `checkTurn` fails once somebody runs, or somebody else uses the app: ask it after each wait.
   */
  prepare?(told: ResultTexts, checkTurn: () => Promise<void>): Promise<ResultTexts | undefined>
  save(told: ResultTexts): Promise<Saved | null | undefined>
  /**
   * The user's figures at the servers that a new result changes, such as the calories burnt so far. After a lost reply
   * they tell whether it has arrived, so that it is not sent twice.
   */
  mark(told: ResultTexts): Promise<unknown>
  /** Whether it is this result that has made them others. */
  isSeen?(before: Figures, now: Figures | null, told: ResultTexts): boolean
  /** What the user is told when all went well. */
  words?: string
  /** It counts for the day on which it arrives. */
  isOfToday?(told: ResultTexts): boolean
  /** Where it goes instead when this is refused for good. */
  instead?: 'history'
}

/** What somebody's efforts come to. */
export interface Figures {
  heats?: number
  /** How many of the latest look the same, and which these are. */
  alike?: number
  ids?: number[]
  steps?: number
  time?: number
}
