import dayjs from 'dayjs'

/** On the reader's own clock: they compare it with what they have just done. */
export const shortDate = (date?: string) => (date ? dayjs(date).format('DD/MM/YY HH:mm') : '')
