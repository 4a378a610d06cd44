// Every frame that a table row can name.
import * as grounds from './grounds'
import * as marks from './marks'
import * as posters from './posters'
import * as scenes from './scenes'
import type { Family } from './shown'
import * as world from './world'

export const families = { ...marks, ...grounds, ...world, ...posters, ...scenes } satisfies Record<string, Family>
