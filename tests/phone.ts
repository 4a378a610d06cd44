import type { Page } from '@playwright/test'

/** What the native side answers, by `Plugin.method`; an answer that fails is a refusal. */
type Answers = Record<string, (options: any) => unknown>

/** Lets the app believe that it runs on an Android phone. Comes before the page is opened. */
export async function onAndroid(page: Page, answers: Answers) {
  const asked: { name: string; options: any }[] = []
  await page.exposeFunction('native', (name: string, options: unknown) => {
    asked.push({ name, options })
    return answers[name](options)
  })
  await page.addInitScript(names => {
    const listeners: [event: string, told: (data: unknown) => void][] = []
    const plugins = [...new Set(names.map(name => name.split('.')[0]))]
    Object.assign(window, {
      androidBridge: {},
      emit: ([name, data]: [string, unknown]) => listeners.forEach(([event, told]) => event === name && told(data)),
      Capacitor: {
        PluginHeaders: plugins.map(plugin => ({
          name: plugin,
          methods: [
            { name: 'addListener' },
            { name: 'removeListener' },
            ...names
              .filter(name => name.startsWith(`${plugin}.`))
              .map(name => ({ name: name.split('.')[1], rtype: 'promise' })),
          ],
        })),
        nativePromise: (plugin: string, method: string, options: unknown) =>
          (window as any).native(`${plugin}.${method}`, options),
        async nativeCallback(plugin: string, method: string, { eventName }: { eventName: string }, told: () => void) {
          if (method === 'addListener') listeners.push([`${plugin}.${eventName}`, told])
          return 'listener'
        },
      },
    })
  }, Object.keys(answers))
  return {
    /** With what a method was called, each time. */
    asked: (name: string) => asked.filter(call => call.name === name).map(({ options }) => options),
    /** The native side tells its listeners something. */
    emit: (event: string, data: unknown) => page.evaluate(told => (window as any).emit(told), [event, data]),
  }
}

/** The user turns to another app, or back. */
export const setHidden = (page: Page, hidden: boolean) =>
  page.evaluate(value => {
    Object.defineProperty(document, 'hidden', { configurable: true, value })
    document.dispatchEvent(new Event('visibilitychange'))
  }, hidden)
