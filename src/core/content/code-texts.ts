/** Texts of the QR codes that the app shows and scans. */

export interface OrderCode {
  id: string
  /** 1 for a ticket, 2 for a court. */
  kind: '1' | '2'
}

/** QR code of a paid order. The buyer shows it at the venue. */
export const orderCode = {
  write: ({ id, kind }: OrderCode) => `${id}&${kind}`,
  read(text: string): OrderCode | undefined {
    const [, id, kind] = /^(\d+)&([12])$/.exec(text) ?? []
    return id ? { id, kind: kind as OrderCode['kind'] } : undefined
  },
}

/** QR code of a booked hour. The user shows it to the instructor. */
export const bookingCode = {
  write: (id: string) => id,
  read: (text: string) => (/^\d+$/.test(text) ? text : undefined),
}

/** QR code at a supply point of a race. The text after a second dash has no known meaning and is ignored. */
export const siteCode = {
  write: (id: string, name: string) => `${id}-${name}`,
  read(text: string) {
    const [, id, name = ''] = /^(\d+)-([^-]*)/.exec(text) ?? []
    return id ? { id, name } : undefined
  },
}

/** QR code on a storage cabinet. It is read as plain text: a URL parser would decode its token, and so change it. */
export const cabinetCode = {
  read(text: string) {
    const [, device_id, date, qrcode_token] = /id=([^]*?)&time=([^]*?)&token=([^]*)/.exec(text) ?? []
    return device_id && date && qrcode_token ? { device_id, date, qrcode_token } : undefined
  },
}
