import { refuse } from '../../refusal'
import { dateText, durationText } from '../dates'
import { recordsOfPeople } from '../records'
import { entriesOf } from './entries'

export interface Certificate {
  id: number
  /** Whether the city issued the certificate, for an online event. Otherwise, its owner has uploaded it. */
  isIssued: boolean
  /** Address of the certificate's picture. */
  image: string
  event: string
  group: string
  time: string
  result: string
}

const uploadedCertificates = recordsOfPeople<Certificate & { person: number }>()
/** Ids of uploaded certificates begin here. A certificate by the city has the id of its entry, which is much lower. */
let lastId = 100_000

/** The certificates that a person has uploaded, and those of all online events that they have finished. */
export const certificatesOf = (person: number): Certificate[] => [
  ...uploadedCertificates.filter(certificate => certificate.person === person).reverse(),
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
  void uploadedCertificates.push({ ...known, id: ++lastId, isIssued: false, person })

export function removeCertificate(person: number, id: number) {
  const at = uploadedCertificates.findIndex(certificate => certificate.id === id && certificate.person === person)
  if (at < 0) refuse('只能删除自己上传的证书')
  uploadedCertificates.splice(at, 1)
}
