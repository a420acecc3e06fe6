export { app } from './app'
export { talk } from './sockets'
