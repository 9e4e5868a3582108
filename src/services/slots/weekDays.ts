export const weekDays = ['monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday', 'sunday'] as const
export type WeekDay = (typeof weekDays)[number]

const dayKeys = ['MONDAY', 'TUESDAY', 'WEDNESDAY', 'THURSDAY', 'FRIDAY', 'SATURDAY', 'SUNDAY']
/** The key of a day's name. Some records write it with a capital letter. */
export const getDayKey = (day: string) => dayKeys[weekDays.indexOf(day.toLowerCase() as WeekDay)] ?? day
