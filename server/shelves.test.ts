/** Plays what an owner and two administrators can do to a record, in every order. */
import { expect, test } from 'vitest'
import { VerifyStatus } from '../src/types/options'
import { walkAllRoads, type Move } from './roads'
import { createWorld, type World } from './world'
import { isPassed } from './world/audits'
import type { Member } from './world/people'
import { asWritten, verdictBasis } from './world/shelves'
import { newShop, type Shop, type ShopForm } from './world/shops'

const { VERIFY_PASSED, VERIFY_PENDING, VERIFY_FAILED } = VerifyStatus
type Side = 'owner' | 'administrator'
/**
 * Holds the real shop beside a small model of it: save and decide work on both, and fault tells
 * where they differ.
 */
interface Scene extends Record<Side, Member> {
  world: World
  shop: Shop
  /** What others have to read, and whether they find it at all. */
  name: string
  counts: boolean
  /**
   * Stays true once set, so counts can be false beside it: that is a shop which passed and was
   * ended later.
   */
  hasPassed: boolean
  /** What its owner has to read, and how the audit of that stands. */
  written: string
  state: VerifyStatus
}

const form: ShopForm = {
  organization: 0,
  name: '甲',
  photo: '',
  tel: '',
  address: '',
  lal: null,
  region: '430102',
  companyId: 0,
  brandIds: [],
  categoryIds: [],
}

function begin(): Scene {
  const world = createWorld()
  const [owner, administrator] = ['1', '2'].map(end => world.people.addMember(`1380000000${end}`, end))
  administrator.roles.push('admin')
  const shop = world.shops.save(owner, { role: 'business', ...newShop(), ...form })
  const known = { name: '甲', counts: false, hasPassed: false, written: '甲', state: VERIFY_PENDING }
  return { world, owner, administrator, shop, ...known }
}

/**
 * An administrator's text passes as he saves it. An owner's text waits: if 甲 has passed and he
 * writes 乙, others keep reading 甲. Before the first pass there is nothing to keep, so name follows
 * what he writes.
 */
function save(scene: Scene, by: Side, name: string) {
  scene.world.shops.save(scene[by], { ...asWritten(scene.shop), name }, scene.shop.id)
  const counts = by === 'administrator'
  Object.assign(scene, { written: name, state: counts ? VERIFY_PASSED : VERIFY_PENDING })
  if (counts || !scene.hasPassed) scene.name = name
  if (counts) scene.counts = scene.hasPassed = true
}
function decide(scene: Scene, agree: boolean) {
  const { world, shop, state, counts, hasPassed } = scene
  // Copied before the first verdict, so that each send below names the revision the administrator
  // had read, even after the shop has moved on.
  const { revision } = shop
  const send = (agrees: boolean) => world.shops.decide(shop.id, agrees, '不符', revision)
  send(agree)
  // Taken as text, since a verdict changes the shop in place and a kept reference would change
  // with it.
  const led = JSON.stringify([shop, asWritten(shop)])
  // It is sent again after a lost answer, and another administrator still reads what was there before.
  send(agree)
  if (led !== JSON.stringify([shop, asWritten(shop)])) throw new Error('a verdict counts twice')
  if (shop.revision !== revision) expect(() => send(!agree)).toThrow()
  const isWaiting = state === VERIFY_PENDING
  if (!agree) {
    // With a text waiting, a refusal strikes that text alone. With none waiting it ends what
    // counts, and the owner gets back the text others read: 甲 passed and 乙 refused, a second
    // refusal leaves him with 甲.
    const isEnding = counts && !isWaiting
    scene.state = VERIFY_FAILED
    if (isEnding) Object.assign(scene, { counts: false, written: scene.name })
  } else if (isWaiting || counts || !hasPassed)
    Object.assign(scene, { name: scene.written, state: VERIFY_PASSED, counts: true, hasPassed: true })
  else {
    // What has ended is back; what was refused since isn't.
    scene.counts = true
    // After an end the owner may have written 乙 and been refused. Passing then brings 甲 back for
    // others while 乙 stays refused; his state turns to passed if both texts are the same.
    if (scene.written === scene.name) scene.state = VERIFY_PASSED
  }
}

test('others read what has passed last or nothing, the owner what he has written, and the next verdict takes one back', () => {
  const moves = (scene: Scene): Move<Side>[] => [
    ...(['owner', 'administrator'] as const).flatMap(by =>
      ['甲', '乙', '丙'].map(name => ({ by, name: `${by} writes ${name}`, run: () => save(scene, by, name) })),
    ),
    ...[true, false].map(agree => ({
      by: 'administrator' as const,
      name: agree ? 'passes' : 'refuses',
      run: () => decide(scene, agree),
    })),
  ]
  const found = walkAllRoads<Scene, Side>({
    begin,
    moves,
    key: ({ shop, written, state, name, counts, hasPassed }) =>
      JSON.stringify([written, state, name, counts, hasPassed, shop.barred]),
    fault({ shop, written, state, name, counts }) {
      const own = asWritten(shop)
      if (isPassed(shop) !== counts) return 'it counts and must not, or the other way round'
      if (shop.name !== name) return `others read ${shop.name} for ${name}`
      if (own.name !== written || own.verifyStatus !== state) return `its owner reads ${own.name} for ${written}`
      if (verdictBasis(shop).hasPassed !== counts) return 'its administrator is told something else'
    },
    goals: [
      {
        side: 'owner',
        helpers: ['administrator'],
        // The owner can't get there alone, as his own saves wait for a verdict. The administrator
        // needs no help: from a shop that counts with a change waiting, two refusals do, the first
        // for the change, the second for the shop.
        isReached: ({ counts, written, name }) => counts && written === name,
      },
      { side: 'administrator', helpers: [], isReached: ({ counts }) => !counts },
    ],
  })
  // Fails if the walk ends after a few scenes, in which case finding no fault would prove little.
  expect(found).toBeGreaterThan(20)
})
