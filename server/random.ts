/** Chance that falls the same way in every world: samples look natural, and tests find what they expect. */
export function seeded(seed: number) {
  function next() {
    seed = (seed + 0x6d2b79f5) | 0
    let bits = Math.imul(seed ^ (seed >>> 15), 1 | seed)
    bits = (bits + Math.imul(bits ^ (bits >>> 7), 61 | bits)) ^ bits
    return ((bits ^ (bits >>> 14)) >>> 0) / 2 ** 32
  }
  const between = (least: number, most: number) => least + Math.floor(next() * (most - least + 1))
  const pick = <T>(all: readonly T[]) => all[between(0, all.length - 1)]
  return { between, pick }
}
