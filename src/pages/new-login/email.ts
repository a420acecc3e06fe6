const words = String.raw`\w+([-.]\w+)*`

/** Finds an address anywhere in a text: what stands around it is the server's to judge. */
export const emailPattern = new RegExp(String.raw`\w+([-+.]\w+)*@${words}\.${words}`)
