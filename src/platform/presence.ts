/** Whether the user is in the app, or in another one that it has handed him over to. */
import { ref } from 'vue'
import { isPhone } from './phone'

/** In a browser the app is left for a panel over it, not for another tab. */
export const inApp = ref(true)

if (isPhone) document.addEventListener('visibilitychange', () => (inApp.value = !document.hidden))
