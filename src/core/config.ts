/**
 * Addresses of the servers, and the app's ids and keys there. `.env.example` describes the settings for them. Without
 * settings, all requests go to the server from which the app was loaded.
 */
const env: Record<string, string | undefined> = import.meta.env

const app_url = env.VITE_APP_URL || ''

export const endpointConfig = {
  /** Main server. */
  app_url,
  /** AI service: recognition of cards and faces, uploads to the object store, altitudes. */
  base_url: env.VITE_AI_URL || app_url,
  /** Server for the chat and for live races. */
  socket_url: app_url ? `wss://${new URL(app_url).hostname}:8283` : `${location.origin.replace(/^http/, 'ws')}/socket`,
}

export const config = {
  socketurl: endpointConfig.socket_url,
  appurl: `${app_url}/api`,
  /** Image store: stored paths begin with "/" and are appended to it. */
  cdnurl: env.VITE_CDN_URL || app_url,
  /** Other servers whose web pages are trusted like our own. */
  webPages: (env.VITE_WEB_PAGES || '').split(/[\s,]+/).filter(Boolean),
  /** Address of the map tiles. */
  mapTiles: env.VITE_MAP_TILES || '/map/tiles/{z}/{x}/{y}.png',
  /** Service that finds places by name. */
  placeTips: env.VITE_PLACE_TIPS_URL || '/map/tips',
  /** Service that plans routes by road. */
  drivingRoute: env.VITE_DRIVING_ROUTE_URL || '/map/route',
  /** Key of the map provider's web service. */
  amapkey: env.VITE_MAP_KEY || '',
  /** The app's key for opening Tencent's map app. */
  tencentMapKey: env.VITE_TENCENT_MAP_KEY || '',
  /** The app's id at the AI service, and the key that signs its requests. */
  aiAppId: Number(env.VITE_AI_APP_ID || 1001),
  aiKey: env.VITE_AI_KEY || 'demo',
  /** Host of the object store, where photos of cards and faces go. */
  ossEndpoint: env.VITE_OSS_ENDPOINT || 'localhost',
  /** The app's id at the payment service. */
  appid: env.VITE_APP_ID || 'quenlo.sport',
  /** Password for the online marathons of one organisation. */
  marathonCode: env.VITE_MARATHON_CODE || '61937',
  /** Title of the step challenge on the map of the city; all others take place on the map of a campus. */
  cityMapTitle: env.VITE_CITY_MAP_TITLE || '走遍鸢江',
  /** Sound at the end of a walk. */
  walkEndSound: env.VITE_WALK_END_SOUND || '/static/sport/walkOver.mp3',
  versionName: '1.0.7',
  versionCode: '107',
}

export const requestConfig = {
  /** Base URL of the main server's v1 endpoints. The AI service is at `endpointConfig.base_url`. */
  baseUrl: `${app_url}/api/`,
}
