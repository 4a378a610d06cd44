/** The one sound that plays at a time. */
import { ref } from 'vue'
import { toast } from './prompts'

const player = new Audio()
/** By which name the sound was started that plays now. */
export const playing = ref('')
player.onended = () => (playing.value = '')

export async function playSound(name: string, address: string) {
  playing.value = name
  player.src = address
  try {
    await player.play()
  } catch {
    // A newer sound, or a stop, ends this one as well.
    if (playing.value !== name) return
    playing.value = ''
    toast('声音无法播放')
  }
}

export function stopSound() {
  player.pause()
  playing.value = ''
}
