// The platform lives in China, on whatever machine its server runs: every date here is read and written by its clock.
process.env.TZ = 'Asia/Shanghai'

/** The time in the world: now, except while samples are made of what happened earlier. */
let past: Date | undefined

export const now = () => past ?? new Date()

/** In milliseconds, as times are counted. */
export const minute = 60_000
export const hour = 60 * minute
export const day = 24 * hour

/** Runs steps as of a time in the past. */
export function at<T>(time: Date | number, steps: () => T): T {
  const before = past
  past = new Date(time)
  try {
    return steps()
  } finally {
    past = before
  }
}
