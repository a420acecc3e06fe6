import { take } from '@/core/records'

/** The endpoints of medals send their rows in place of the message. */
export const rowsIn = <Row extends object>({ msg }: { msg?: unknown }, model: Row): Row[] =>
  take({ msg }, { msg: [] as object[] }).msg.map(row => take(row, model))

/** A medal as it hangs on the wall: in colour once somebody has it. */
export const pictureOf = (medal: { icon_image: string; icon_image_on: string }, isWon: boolean) =>
  isWon ? medal.icon_image_on : medal.icon_image
