/** The time in the world: now, except while samples are made of what happened earlier. */
let past: Date | undefined

export const now = () => past ?? new Date()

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
