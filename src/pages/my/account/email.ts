/** The whole text must be an address. In its domain a single hyphen may follow any sign. */
const ADDRESS = /^[\w.]*@(\w-?)+(\.\w{2,})+$/

export const isEmail = (text: string) => ADDRESS.test(text)
