import { refuse } from '../../refusal'
import { dateText, durationText } from '../dates'
import { entriesOf } from './entries'

export interface Certificate {
  id: number
  /** Given by the city for an online event, or put in by its owner. */
  isIssued: boolean
  /** Address of its picture. */
  image: string
  event: string
  group: string
  time: string
  result: string
}

const own: (Certificate & { person: number })[] = []
/** Certificates that people put in are numbered from here; the city's have the number of their entry. */
let lastId = 100_000

/** Whoever finishes an online event has its certificate. */
export const certificatesOf = (person: number): Certificate[] => [
  ...own.filter(certificate => certificate.person === person).reverse(),
  ...entriesOf(person).flatMap(({ id, event, group, result }) =>
    event.kind === 'online' && result?.isFinished
      ? {
          id,
          isIssued: true,
          image: `/uploads/certificate-${id}.png`,
          event: event.title,
          group: group.title,
          time: dateText(result.time),
          result: durationText(result.seconds),
        }
      : [],
  ),
]

export const certificateOf = (person: number, id: number) =>
  certificatesOf(person).find(certificate => certificate.id === id) ?? refuse('证书不存在')

export const addCertificate = (person: number, known: Omit<Certificate, 'id' | 'isIssued'>) =>
  void own.push({ ...known, id: ++lastId, isIssued: false, person })

export function removeCertificate(person: number, id: number) {
  const at = own.findIndex(certificate => certificate.id === id && certificate.person === person)
  if (at < 0) refuse('只能删除自己上传的证书')
  own.splice(at, 1)
}
