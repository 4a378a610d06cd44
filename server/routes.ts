import type { Routes } from './kit'
import { accountRoutes } from './routes/account'
import { billRoutes } from './routes/bills'
import { profileRoutes } from './routes/profile'

export const routes: Routes = { ...accountRoutes, ...billRoutes, ...profileRoutes }
