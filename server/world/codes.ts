/** Proofs that a person is there: picture codes by device, text-message codes by phone, and other providers' logins. */
import { minute, now } from '../clock'
import { createHmac, randomInt } from 'node:crypto'
import { Refused } from '../refused'
import { isMobile } from '../shapes'

export function createCodes(key: string, sendSms: (phone: string, text: string) => void) {
  const pictureCodes = new Map<string, { code: string; until: number }>()
  const smsCodes = new Map<string, { code: string; until: number; tries: number }>()
  /** What has run out goes with the next one. */
  const tidy = (codes: Map<string, { until: number }>) =>
    codes.forEach(({ until }, key) => until <= +now() && codes.delete(key))
  const seal = (text: string) => createHmac('sha256', key).update(text).digest('base64url')

  /** A right answer counts for five minutes, or until `use` spends it; after a wrong one a new picture is needed. */
  function checkPicture(deviceNo: string, checkCode: string, use = false) {
    const shown = pictureCodes.get(deviceNo)
    const isRight = !!shown && shown.until > +now() && shown.code === checkCode
    if (use || !isRight) pictureCodes.delete(deviceNo)
    if (!isRight) throw new Refused('图形验证码错误')
  }

  return {
    /** A new picture for a device; only its latest counts. */
    picture(deviceNo: string) {
      tidy(pictureCodes)
      const answer = String(randomInt(1000, 10000))
      pictureCodes.set(deviceNo, { code: answer, until: +now() + 5 * minute })
      return drawDigits(answer)
    },
    answerOf: (deviceNo: string) => pictureCodes.get(deviceNo)?.code,
    checkPicture,
    sendSms(phone: string, checkCode: string, deviceNo: string) {
      checkPicture(deviceNo, checkCode)
      if (!isMobile(phone)) throw new Refused('手机号码格式不正确')
      tidy(smsCodes)
      const code = String(randomInt(100000, 1000000))
      smsCodes.set(phone, { code, until: +now() + 5 * minute, tries: 0 })
      sendSms(phone, `您的验证码是 ${code}，5分钟内有效。`)
    },
    smsCodeOf: (phone: string) => smsCodes.get(phone)?.code,
    /** Ends the call unless the phone got this code; `use` spends it. */
    checkSms(phone: string, code: string, use = false) {
      const sent = smsCodes.get(phone)
      if (!sent || sent.until < +now() || ++sent.tries > 10 || sent.code !== code) throw new Refused('短信验证码错误')
      if (use) smsCodes.delete(phone)
    },

    /** What another provider hands the app once its user has agreed. */
    authorization: (provider: string, openid: string) => ({ openid, authResult: seal(`${provider}:${openid}`) }),
    checkAuthorization(provider: string, openid: string, authResult: string) {
      if (!openid || authResult !== seal(`${provider}:${openid}`)) throw new Refused('授权已失效，请重新授权')
    },
  }
}

function drawDigits(digits: string) {
  const colours = ['#c0392b', '#2471a3', '#1e8449', '#7d3c98']
  const letters = [...digits].map((digit, index) => {
    const [x, y, turn] = [14 + index * 26, 30 + randomInt(-4, 5), randomInt(-25, 26)]
    return `<text x="${x}" y="${y}" fill="${colours[index]}" transform="rotate(${turn} ${x + 8} ${y - 8})">${digit}</text>`
  })
  const lines = colours.map(
    colour =>
      `<path d="M0 ${randomInt(40)} Q60 ${randomInt(40)} 120 ${randomInt(40)}" stroke="${colour}" opacity=".5"/>`,
  )
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 40" width="240" height="80" fill="none"><rect width="120" height="40" fill="#f4f1ea"/><g font-family="Georgia,serif" font-size="28" font-weight="700">${letters.join('')}</g>${lines.join('')}</svg>`
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`
}

export type Codes = ReturnType<typeof createCodes>
