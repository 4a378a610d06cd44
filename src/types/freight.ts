/** One fee for delivery to a set of districts. */
export interface FreightTemplate {
  /** 0 for a new one. */
  id: number
  name: string
  /** District codes and, position by position, their names, separated by commas. */
  regions: string
  regionCh: string
  /** In whole yuan. */
  fee: number
  /** How many goods ship by it; told to who keeps it. */
  productCounts?: number
  /** Bound to the goods item for which a picker asks. */
  checked?: boolean
}
