/** Texts of the codes that the app shows and scans. */

export interface OrderCode {
  id: string
  /** 1 for a ticket, 2 for a sports field. */
  kind: '1' | '2'
}

/** A paid order that its buyer shows at the venue. */
export const orderCode = {
  write: ({ id, kind }: OrderCode) => `${id}&${kind}`,
  read(text: string): OrderCode | undefined {
    const [, id, kind] = /^(\d+)&([12])$/.exec(text) ?? []
    return id ? { id, kind: kind as OrderCode['kind'] } : undefined
  },
}

/** A booked hour that its user shows the instructor. */
export const bookingCode = {
  write: (id: string) => id,
  read: (text: string) => (/^\d+$/.test(text) ? text : undefined),
}

/** The sign of a race's supply point. What follows a second dash has no known meaning and is ignored. */
export const siteCode = {
  write: (id: string, name: string) => `${id}-${name}`,
  read(text: string) {
    const [id, name = ''] = text.split('-')
    return { id, name }
  },
}

/** The code on a storage cabinet. It is cut up as plain text: read as a URL, its token would be decoded and change. */
export const cabinetCode = {
  read(text: string) {
    const [, device_id, date, qrcode_token] = /id=([^]*?)&time=([^]*?)&token=([^]*)/.exec(text) ?? []
    return device_id && date && qrcode_token ? { device_id, date, qrcode_token } : undefined
  },
}
