/** Storage keys that several modules use. The start of the app needs this file, so it holds nothing else. */

export const AGREEMENT_KEY = 'agreementshow'
/** The id of the chat connection. */
export const CLIENT_ID_KEY = 'fenwshop:chat_client_id'
/** The declaration of the race that the user has looked at last. */
export const DECLARATION_KEY = 'takeMatch'
export const DUTY_WATCH_KEY = 'dutyWatch'
/** The id of the race that the workbench shows. */
export const DUTY_RACE_KEY = 'match_id'
/** 1 if the user is a doctor at the race that the workbench shows. */
export const DOCTOR_KEY = 'medical_identity'
export const VIDEO_CONSENT_KEY = 'agreeRecord'
/** The results so far of the fitness test under way. */
export const FITNESS_TEST_KEY = 'testList'
/** Height, weight and sex of the user who takes the fitness test. */
export const FITNESS_BODY_KEY = 'snapinfo'
/** How many repetitions a training in front of the camera has. Hosted web pages send it under the same name. */
export const GOAL_COUNT_KEY = 'modelGoalNum'
/** Minutes and seconds of a training in front of the camera. Hosted web pages send them under the same name. */
export const GOAL_TIME_KEY = 'modelGoalTime'
export const MARATHON_MEASURED_KEY = 'marathonWay'
/** The id of the race whose notices the user doesn't want any more; true if they want none at all. */
export const UNWANTED_NOTICE_KEY = 'modelTip'
/** The race that the runner's desk has shown last. */
export const LAST_RACE_KEY = 'gameData'
export const REPORTS_KEY = 'fieldReports'
/** The address where the latest workout began. */
export const START_ADDRESS_KEY = 'userAddress'
export const STEP_COEFFICIENTS_KEY = 'sportCoefficient'
export const SHOP_USER_KEY = 'fenwshop:user'
export const SWITCHES_KEY = 'fenwshop:config'
/** Number of unread messages in the chat of a race. */
export const RACE_CHAT_UNREAD_KEY = 'msgNum'
