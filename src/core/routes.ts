import type { Route } from '@/platform/pages'

export const routes: Route[] = [
  { path: 'pages/index/start', style: { ownBar: true } },
  { path: 'pages/index/index', tab: true, style: { ownBar: true } },
  { path: 'pages/my/my', tab: true, style: { ownBar: true, pullDown: true } },
  { path: 'pages/new-login/phoneLogin', style: { ownBar: true } },
  { path: 'pages/my/help', style: { title: '帮助中心' } },
]
