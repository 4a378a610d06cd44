/** A name for something that is made on the phone, which nothing else bears. */
export const newId = () => `${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`
