/** Opens and closes the pages of the app, and tells them when they are shown, hidden or closed. */
export { pressBack, takeBackKey, createOnTopCheck } from './back-key'
export {
  back,
  backTo,
  hasUserLeft,
  open,
  pageStack,
  preload,
  relaunch,
  refreshTopPage,
  replace,
  reopenTabBelow,
  startPullDown,
  switchTab,
  topPage,
  setPageSource,
  type Page,
  type PageSource,
  type PageNavigation,
} from './stack'
export {
  callPageBelow,
  closeOnBack,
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
  actsWhenOpened,
  findRoute,
  readRecord,
  resolveTarget,
  setRoutes,
  type BarButton,
  type PageStyle,
  type Query,
  type Route,
  type SubWindowRow,
  type Values,
} from './route'
export { addressedPage, syncHistoryWithPages, reopenPagesAfterReload, savePages, savePagesSoon } from './address'
export { default as ErrorBoundary, isRenderError } from './ErrorBoundary'
export { default as PageStack } from './PageStack.vue'
export { default as TitleBar } from './TitleBar.vue'
