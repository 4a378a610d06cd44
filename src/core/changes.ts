/**
 * How often something has been changed on the server, as far as this phone knows. What was asked for before the last
 * change may be out of date, and is asked for again when it is seen next.
 */
let count = 0
export const changeCount = () => count
export const noteChange = () => void count++
