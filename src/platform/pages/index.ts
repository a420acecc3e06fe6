/** Opens and closes the pages of the app, and tells them when they are shown, hidden or closed. */
export { closeOnBack, pressBack, takeBackKey, whileSeen } from './back-key'
export {
  back,
  backTo,
  isLeft,
  open,
  pageStack,
  preload,
  relaunch,
  renewTop,
  replace,
  restartBelow,
  startPullDown,
  switchTab,
  topPage,
  usePageSource,
  type Page,
  type PageSource,
  type PageNavigation,
} from './stack'
export {
  callPageBelow,
  isOnTop,
  offerToPageAbove,
  onBackPress,
  onBarButton,
  onHide,
  onLoad,
  onPageScroll,
  onPullDown,
  onReachBottom,
  onReady,
  onReturn,
  onShow,
  onUnload,
  useDraft,
  useOpenerEvents,
  usePage,
  usePageIfAny,
  usePageEvents,
  usePageStyle,
  useSubWindow,
  useWindow,
} from './hooks'
export {
  findRoute,
  readRecord,
  resolveTarget,
  useRoutes,
  type BarButton,
  type PageStyle,
  type Query,
  type Route,
  type SubWindowRow,
  type Values,
} from './route'
export { addressedPage, followPages, returnAfterReload, savePages, saveSoon } from './address'
export { default as ErrorBoundary, isRenderError } from './ErrorBoundary'
export { default as PageStack } from './PageStack.vue'
export { default as TitleBar } from './TitleBar.vue'
