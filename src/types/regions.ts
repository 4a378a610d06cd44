export interface Region {
  id: number
  /** The code by which the server knows it. */
  region: string
  name: string
  children?: Region[]
}

export interface Town {
  id: number
  name: string
}

/** A heading of the city list with its cities. */
export interface CityGroup {
  city: string
  /** `position` is the city's region code; a city without one cannot be chosen. */
  cityChild: { cityName: string; position?: string }[]
}
