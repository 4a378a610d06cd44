/*
 * Extends the app's config to serve this folder, with the app's public files and a separate output
 * folder.
 */
import { fileURLToPath } from 'node:url'
import { mergeConfig } from 'vite'
import app from '../../vite.config.ts'

export default mergeConfig(app, {
  root: fileURLToPath(new URL('.', import.meta.url)),
  publicDir: fileURLToPath(new URL('../../public', import.meta.url)),
  build: { outDir: '../../.cache/gallery', emptyOutDir: true, copyPublicDir: false },
})
