/**
 * Plays whatever several sides can do, in every order, and finds the shortest road to where somebody is stuck: for tests
 * of what goes on in steps.
 */
import { Refused } from './refused'
import { Call, type Routes } from './kit'
import { routes } from './routes'
import type { World } from './world'
import type { Member } from './world/people'

export interface Move<Side extends string> {
  by: Side
  /** Tells it from all others that can be made at the same time. */
  name: string
  /** What is refused is no move, and has changed nothing. */
  run(): void
}

interface Game<Scene, Side extends string> {
  /** The same beginning each time, with people and things of its own. */
  begin(): Scene
  moves(scene: Scene): Move<Side>[]
  /** What matters of a scene: two that are alike in it go on alike. */
  key(scene: Scene): string
  /** What must never be, such as a cent that nobody has. */
  fault?(scene: Scene): string | undefined
  /** What each side must always be able to reach, whatever the others have done: by its own moves and those of `helpers`. */
  goals: { side: Side; helpers: Side[]; isReached(scene: Scene): boolean }[]
  /** A search that comes to more scenes than this has a `key` that tells apart what is alike. */
  limit?: number
}

interface Spot<Scene, Side extends string> {
  /** The names of the moves that lead there. */
  road: string[]
  /** As others have come there: to go on from these is faster than to play the road once more. */
  scenes?: Scene[]
  reached: boolean[]
  exits: { by: Side; to: Spot<Scene, Side> }[]
}

const told = (road: string[]) => road.join(' → ') || 'at the beginning'

/** Answers how many scenes there are; throws with the shortest road to a fault. */
export function walkAllRoads<Scene, Side extends string>(game: Game<Scene, Side>) {
  const { begin, moves, key, fault, goals, limit = 20_000 } = game
  const spots = new Map<string, Spot<Scene, Side>>()

  function arrive(scene: Scene, road: string[]) {
    // A move can be wrong that leads where others lead too.
    const wrong = fault?.(scene)
    if (wrong) throw new Error(`${wrong}: ${told(road)}`)
    const name = key(scene)
    const known = spots.get(name)
    if (known) {
      known.scenes?.push(scene)
      return known
    }
    const spot: Spot<Scene, Side> = {
      road,
      scenes: [scene],
      reached: goals.map(({ isReached }) => isReached(scene)),
      exits: [],
    }
    spots.set(name, spot)
    if (spots.size > limit) throw new Error(`more than ${limit} scenes: ${told(road)}`)
    return spot
  }
  function named(name: string, scene: Scene, road: string[]) {
    const move = moves(scene).find(move => move.name === name)
    if (!move) throw new Error(`the key of a scene tells too little for "${name}": ${told(road)}`)
    return move
  }
  function at(road: string[]) {
    const scene = begin()
    for (const step of road) named(step, scene, road).run()
    return scene
  }

  arrive(begin(), [])
  // A map also hands out what joins it on the way, so that the shortest roads come first.
  for (const spot of spots.values()) {
    let scene = spot.scenes?.pop()
    for (const { name } of moves(scene!)) {
      scene ??= spot.scenes?.pop() ?? at(spot.road)
      const { by, run } = named(name, scene, spot.road)
      const road = [...spot.road, name]
      try {
        run()
      } catch (refusal) {
        if (!(refusal instanceof Refused)) throw new Error(told(road), { cause: refusal })
        if (spots.get(key(scene)) !== spot) throw new Error(`refused, and done all the same: ${told(road)}`)
        continue
      }
      spot.exits.push({ by, to: arrive(scene, road) })
      scene = undefined
    }
    spot.scenes = undefined
  }

  goals.forEach(({ side, helpers }, goal) => {
    const leads = ({ by }: { by: Side }) => by === side || helpers.includes(by)
    for (let grows = true; grows;) {
      grows = false
      for (const spot of spots.values()) {
        if (spot.reached[goal] || !spot.exits.some(exit => leads(exit) && exit.to.reached[goal])) continue
        grows = spot.reached[goal] = true
      }
    }
    const stuck = [...spots.values()].find(({ reached }) => !reached[goal])
    if (stuck) throw new Error(`${side} is stuck: ${told(stuck.road)}`)
  })
  return spots.size
}

/** What a member's phone asks the server, answered at once. */
export function ask(
  world: World,
  member: Member,
  route: string,
  body: unknown = {},
  query: Record<string, string> = {},
) {
  world.serviceOrders.passTime()
  const call = new Call(world, member, query, new URLSearchParams(query), body, 'http://server', '')
  return (routes as Routes)[route as keyof Routes](call)
}
