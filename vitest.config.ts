import { defineConfig } from 'vitest/config'

export default defineConfig({
  // A busy machine can be slow; what hangs is found all the same.
  test: {
    include: ['{src,server}/**/*.test.ts'],
    environment: 'node',
    testTimeout: 120_000,
    hookTimeout: 30_000,
    // The control kit's modules import their styles, which Node alone can't read.
    server: { deps: { inline: ['vant'] } },
  },
})
