/** The district that an address names, province and city included; the table of regions is large and comes when needed. */
export async function districtIn(address: string) {
  const { province_list, city_list, county_list } = (await import('@vant/area-data')).areaList
  for (const [region, district] of Object.entries(county_list)) {
    const path = [province_list[`${region.slice(0, 2)}0000`], city_list[`${region.slice(0, 4)}00`], district]
    if (path.every(name => name && address.includes(name))) return { region, path }
  }
}
