import { addon } from '@/core/api/addon'
import { take } from '@/core/records'

/** A certificate of the user's: one that the city gave, or one that they have put in themselves. */
export interface Certificate {
  id: number
  /** 0 or nothing: put in by the user. */
  type?: number | string
  image_text: string
  match: string
  batch: string
  time: string
  content: string
}

export const isIssued = ({ type }: Certificate) => !!Number(type ?? 0)

const blank: Omit<Certificate, 'type'> = { id: 0, image_text: '', match: '', batch: '', time: '', content: '' }
export const fetchCertificate = async (id?: string) => take(await addon.certificateInfo({ id }), blank)
