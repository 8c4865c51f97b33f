/** A phone number without the marks that people write between its digits. */
export const formatPhone = (text: string) => text.replace(/[&|\\*^%$#@\-()\s]/g, '')

export const checkMobile = (text: string) => /^1[3458]\d{5,9}$/.test(text)

export const CheckTel = (text: string) => /^[\d-]+$/.test(text)
