import type { Routes } from './kit'
import { accountRoutes } from './routes/account'
import { profileRoutes } from './routes/profile'

export const routes: Routes = { ...accountRoutes, ...profileRoutes }
