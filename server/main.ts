/*
 * Serves the listener over HTTP on PORT, or on 5180 without one, and exits with status 1 on
 * errors.
 */
import { createServer } from 'node:http'
import { createListener } from './listener'

const port = Number(process.env.PORT) || 5180
createServer(createListener())
  .on('error', (error: NodeJS.ErrnoException) => {
    console.error(error.code === 'EADDRINUSE' ? `端口 ${port} 已被占用，请用 PORT=… npm start 换一个` : error.message)
    process.exit(1)
  })
  .listen(port, () => console.log(`朔棠集已启动：http://localhost:${port}`))
