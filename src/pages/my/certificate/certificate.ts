import { addon } from '@/core/api/addon'
import { parseRecord } from '@/core/api/records'

/** A race certificate of the user, issued by the city or uploaded by themselves. */
export interface Certificate {
  id: number
  /** 0 or missing if the user uploaded the certificate. */
  type?: number | string
  image_text: string
  match: string
  batch: string
  time: string
  content: string
}

export const isIssued = ({ type }: Certificate) => !!Number(type ?? 0)

const blank: Omit<Certificate, 'type'> = { id: 0, image_text: '', match: '', batch: '', time: '', content: '' }
export const fetchCertificate = async (id?: string) => parseRecord(await addon.certificateInfo({ id }), blank)
