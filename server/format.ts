/** How the platform writes amounts and times. Amounts are whole cents until they leave the server. */
import dayjs from 'dayjs'

export const yuan = (cents: number) => (cents / 100).toFixed(2)
export const cents = (yuan: number | string) => Math.round(Number(yuan) * 100)
export const timeText = (time: Date | number) => dayjs(time).format('YYYY-MM-DD HH:mm:ss')
