/** Opens an address of the web outside the app; anything else that a record may hold is left alone. */
export function openLink(url: string | undefined) {
  if (/^https?:\/\//i.test(url ?? '')) window.open(url, '_blank', 'noopener')
}
