/** The way into the login, and back to where it was asked for. */
import { useNavigation } from '../core/navigation'
import { closeScreens, getCurrentPage, type Screen } from '../core/stack'
import { toast } from '../platform/prompts'
import { login } from './user'

export const isLoginPage = (screen?: Screen) => !!screen?.path.includes('/login/')

/** `if (!loginFirst()) return`: true for who is logged in; a visitor reads that he must be, and the login opens. */
export function useLoginFirst() {
  const { route } = useNavigation()
  return () => {
    if (login()) return true
    toast('请先登录')
    void route({ url: '/pages/login/login' })
    return false
  }
}

/** Closes the pages of the login, however many lie on top: the user is back where he was. */
export function returnFromLogin() {
  let open = 0
  while (isLoginPage(getCurrentPage(open + 1))) open++
  return closeScreens(open)
}
