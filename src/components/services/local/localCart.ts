/**
 * The cart of a local shop, which lives on the phone alone. The rows of the menu, the cart's sheet, the foot of the page
 * and the order draw this one state.
 */
import { onUnmounted, reactive } from 'vue'
import { Memory } from '../../../platform/storage'
import type { ServiceProduct, ServiceSku } from '../../../types/services'
import { parseRows } from '../../../utils/json'
import { cents } from '../../../utils/money'

type Dish = Pick<ServiceProduct, 'serviceId' | 'serviceName' | 'nickname' | 'pic' | 'publishStatus' | 'skus'>

interface LocalCartLine extends Omit<Dish, 'skus'> {
  /** Holds the chosen one. */
  selectSku: ServiceSku[]
  quantity: number
  checked: boolean
  /** Written on the way to the order; it stays with the dish while that lies here. */
  note?: string
}

/** The most that one may order. */
export const most = ({ limitNum }: Pick<ServiceSku, 'limitNum'>) => limitNum || 9999

const piecesOf = (lines: LocalCartLine[]) => lines.reduce((count, { quantity }) => count + quantity, 0)
/** What lines come to, in cents. */
export const sumOf = (lines: LocalCartLine[]) =>
  lines.reduce((sum, { selectSku, quantity }) => sum + cents(selectSku?.[0]?.price ?? 100) * Number(quantity), 0)

/** Lines as they travel to the order; a text that can't be read holds none. */
export const readLines = (text: string) => parseRows<LocalCartLine>(text).filter(({ quantity }) => Number(quantity) > 0)

const lineOf = ({ serviceId, serviceName, nickname, pic, publishStatus }: Dish, sku: ServiceSku) => ({
  ...{ serviceId, serviceName, nickname, pic, publishStatus },
  selectSku: [sku],
})

export class LocalCart {
  lines: LocalCartLine[] = []

  /** A dish has one line. */
  of(serviceId: number) {
    return this.lines.find(line => line.serviceId === serviceId)
  }
  /** What was chosen last holds: it takes the place of another size or number of the same dish. */
  add(dish: Dish, sku: ServiceSku, quantity = 1) {
    const old = this.of(dish.serviceId)
    const line = { ...lineOf(dish, sku), quantity: Math.min(quantity, most(sku)), checked: true }
    if (old) Object.assign(old, line)
    else this.lines.push(line)
  }
  /** A quantity of 0 takes the line of a dish out. */
  setQuantity(serviceId: number, quantity: number) {
    const line = this.of(serviceId)
    if (!quantity) this.remove([serviceId])
    else if (line) line.quantity = Math.min(quantity, most(line.selectSku[0]))
  }
  write(notes: Pick<LocalCartLine, 'serviceId' | 'note'>[]) {
    for (const { serviceId, note } of notes) {
      const line = this.of(serviceId)
      if (line) line.note = note
    }
  }
  remove(serviceIds: number[]) {
    this.lines = this.lines.filter(({ serviceId }) => !serviceIds.includes(serviceId))
  }
  /** Takes in again what was ordered and can't be paid for; what was chosen since holds. */
  restore(lines: LocalCartLine[]) {
    this.lines.push(...lines.filter(({ serviceId }) => !this.of(serviceId)))
  }
  empty() {
    this.lines = []
  }

  /** What has gone off sale can't be ticked. */
  check(checked: boolean, lines = this.lines) {
    for (const line of lines) line.checked = checked && line.publishStatus
  }
  get chosen() {
    return this.lines.filter(({ checked }) => checked)
  }
  get allChecked() {
    return this.chosen.length > 0 && this.lines.every(({ checked, publishStatus }) => checked || !publishStatus)
  }
  get sum() {
    return sumOf(this.chosen)
  }
  get count() {
    return piecesOf(this.lines)
  }
  get chosenCount() {
    return piecesOf(this.chosen)
  }

  /** The shop has told anew what it sells, and for how much. */
  renew(dishes: Dish[]) {
    this.lines = this.lines.flatMap(line => {
      const dish = dishes.find(({ serviceId }) => serviceId === line.serviceId)
      const sku = dish?.skus.find(({ skuId }) => skuId === line.selectSku[0].skuId)
      if (!dish || !sku) return []
      const checked = line.checked && dish.publishStatus
      return { ...line, ...lineOf(dish, sku), quantity: Math.min(line.quantity, most(sku)), checked }
    })
  }
}

/** Each with the number of its open pages. */
const open = new Memory<number, { cart: LocalCart; pages: number }>()

/** The cart of a shop, one for its menu, however often that is open, and its order; it goes with the last of these pages. */
export function useLocalCart(shopId: number): LocalCart {
  const own = open.get(shopId) ?? { cart: reactive(new LocalCart()), pages: 0 }
  const { cart } = own
  own.pages++
  open.set(shopId, own)
  onUnmounted(() => {
    if (!--own.pages) open.delete(shopId)
  })
  return cart
}
