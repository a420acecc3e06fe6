import { parseRecord } from '@/core/api/records'

/** Returns the rows of a reply. The endpoints of medals send them in `msg`, where others send a message. */
export const rowsIn = <Row extends object>({ msg }: { msg?: unknown }, model: Row): Row[] =>
  parseRecord({ msg }, { msg: [] as object[] }).msg.map(row => parseRecord(row, model))

/** The picture of a medal, in colour only once the user has won it. */
export const pictureOf = (medal: { icon_image: string; icon_image_on: string }, isWon: boolean) =>
  isWon ? medal.icon_image_on : medal.icon_image
