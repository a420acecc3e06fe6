/** What one user's screen shows as a code and the phone of another reads. */

export interface OrderCode {
  id: string
  /** 1 a ticket, 2 a field. */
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

/** A supply point of a race, as its sign says: nobody knows what stands behind a second dash. */
export const siteCode = {
  write: (id: string, name: string) => `${id}-${name}`,
  read(text: string) {
    const [id, name = ''] = text.split('-')
    return { id, name }
  },
}

/** What a storage cabinet shows. It goes to the servers sign by sign: read as an address, its token would change. */
export const cabinetCode = {
  read(text: string) {
    const [, device_id, date, qrcode_token] = /id=([^]*?)&time=([^]*?)&token=([^]*)/.exec(text) ?? []
    return device_id && date && qrcode_token ? { device_id, date, qrcode_token } : undefined
  },
}
