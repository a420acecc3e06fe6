export { app } from './app'
export { handleSocket } from './sockets'
