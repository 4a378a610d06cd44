/** Menus and steps name their icons in words of their own. */
const names: Record<string, string> = {
  checkmark: 'success',
  close: 'cross',
  'plus-circle': 'add-o',
}
export const iconName = (name: string) => names[name] ?? name
