/** Proves by a text message that a phone number is the user's. */
import { computed, reactive, ref } from 'vue'
import { checkSmsCode, getSmsCode } from '../../api/account'
import { useCountDown } from '../../core/countDown'
import { answer, useBusy } from '../../core/outcome'
import { Refusal } from '../../core/request'
import { toast } from '../../platform/prompts'
import { getPushClientId } from '../../platform/push'

/** `phone` tells whose number is to be proved, at the moment of each call. */
export function useSmsProof(phone: () => string) {
  const { run } = useBusy()
  const checkCode = ref('')
  const smsCode = ref('')
  /** How many pictures have been used up. */
  const pictures = ref(0)
  /** A confirmed code counts for its number and its digits only. */
  const confirmed = ref('')
  /** The same, where the answer got lost: who goes on asks again. */
  const unclear = ref('')
  const claim = () => `${phone()} ${smsCode.value}`
  const mayGoOn = computed(() => smsCode.value.length === 6 && [confirmed.value, unclear.value].includes(claim()))

  function renewPicture() {
    checkCode.value = ''
    pictures.value++
  }
  const { left, start } = useCountDown(60, renewPicture)
  const mayAsk = computed(() => !left.value && phone().length === 11 && checkCode.value.length === 4)

  const ask = () =>
    run(async () => {
      if (!mayAsk.value) return
      const sent = await answer(getSmsCode(phone(), checkCode.value, getPushClientId()))
      if (sent instanceof Refusal || sent === null) {
        renewPicture()
        toast('图形验证码错误')
      } else if (sent) {
        smsCode.value = ''
        start()
      }
    })

  /** Whether the code is the one that the number was sent. */
  async function check() {
    const asked = claim()
    if (confirmed.value === asked) return true
    if (smsCode.value.length !== 6 || phone().length !== 11) return false
    const right = await answer(checkSmsCode({ phone: phone(), smsCode: smsCode.value }))
    if (asked !== claim()) return false
    if (right === undefined) unclear.value = asked
    if (Number(right) > 0) confirmed.value = asked
    else if (right instanceof Refusal || right === null) {
      smsCode.value = ''
      toast('短信验证码错误')
    }
    return confirmed.value === asked
  }

  return reactive({ checkCode, smsCode, pictures, left, mayAsk, mayGoOn, ask, check })
}
export type SmsProof = ReturnType<typeof useSmsProof>
