/*
 * Checks the local offers as a visitor without a login finds them: each tile of the app's pages
 * leads to something, a district's own offers come first, and a shop's offers stand on its menu.
 * The names of the tiles are read from the source of the pages, so a new tile is tested without a
 * change here. The tests only read, and therefore share one server.
 */
import { readFileSync, readdirSync } from 'node:fs'
import { expect, test } from 'vitest'
import type { PageResult } from '../src/types/request'
import type { ServiceGroup, ServiceProduct } from '../src/types/services'
import { createServer } from './app'
import { callsTo } from './testing'

const server = createServer()
const { ask } = callsTo(server)
const offers = (query: Record<string, string>) =>
  ask<PageResult<ServiceProduct>>(undefined, 'GET', `/mall/service/list?${new URLSearchParams(query)}`)

test('behind every tile of a local category there is something to book, first from somebody who is not on leave', async () => {
  const folder = new URL('../src/packages/localService/', import.meta.url)
  const pages = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter(file => file.endsWith('.vue'))
  // Works on the text of the pages: the outer pattern finds each `tiles({…})`, the inner one the
  // names before a list that starts with a digit or a bracket, so `宠物: [12` yields 宠物.
  const names = pages.flatMap(file =>
    [...readFileSync(new URL(file, folder), 'utf8').matchAll(/\btiles\(\s*\{([^}]*)\}/g)].flatMap(([, tiles]) =>
      [...tiles.matchAll(/([^\s,']+ ?)'?: [\d[]/g)].map(([, name]) => name),
    ),
  )
  // Without this, a changed way of writing tiles would leave no names, and the check below would
  // pass on an empty list.
  expect(names.length).toBeGreaterThan(200)
  const found = await Promise.all(
    names.map(async name => {
      const [first] = (await offers({ pageNum: '1', serveTypeName: name, region: '430102' })).list
      return [name, first && !server.world.services.byId(first.serviceId).workman.closedFor]
    }),
  )
  // These lead elsewhere.
  const own = ['派单', '全部', '积分商城', '领劵中心']
  expect(found.filter(([name, isOpen]) => !isOpen && !own.includes(String(name)))).toEqual([])

  // The pages of wedding photographers sell a discount that they know by its id.
  const weddings = (await offers({ pageNum: '1', serveTypeName: '结婚摄影' })).list
  // The discount has to be the last size of each of the ten offers on the page.
  expect(weddings.map(({ skus }) => skus.at(-1)?.skuId)).toEqual(Array(10).fill(114))
})

test('the offers of a district come before those of its city, and tell how far they are from it', async () => {
  const region = '430104'
  const { list } = await offers({ pageNum: '1', serveTypeName: '宠物', region })
  const own = (service: ServiceProduct) => server.world.services.byId(service.serviceId).place.region === region
  expect(own(list[0])).toBe(true)
  // Sorting puts the district's own first and keeps equal ones in place, so the lists differ as
  // soon as an own offer follows a foreign one.
  expect(list.map(own)).toEqual([...list.map(own)].sort((one, other) => Number(other) - Number(one)))

  const nearest = await offers({ pageNum: '1', serveTypeName: '宠物', region, sortType: 'LATEST' })
  // Brings both units together: "1.5km" becomes 1500, "800m" stays 800.
  const metres = nearest.list.map(({ range = '' }) => Number.parseFloat(range) * (range.endsWith('km') ? 1000 : 1))
  expect(metres).toEqual([...metres].sort((one, other) => one - other))
  expect((await offers({ pageNum: '1', serveTypeName: '宠物' })).list[0].range).toBeUndefined()
})

test('what a local shop brings opens that shop, and stands on its menu', async () => {
  for (const serveTypeName of ['超市便利', '蔬菜水果', '饮品小吃', '品质百货']) {
    const [offer] = (await offers({ pageNum: '1', serveTypeName, region: '430102' })).list
    const path = `/mall/service/recommend?shopId=${offer.shopId}&pageNum=1`
    const { list: menu } = await ask<PageResult<ServiceGroup>>(undefined, 'GET', path)
    expect(menu.flatMap(({ services }) => services!.map(({ serviceId }) => serviceId))).toContain(offer.serviceId)
  }
})
