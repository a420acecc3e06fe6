import { shallowReactive, type Component, type CSSProperties } from 'vue'
import type { Query, SubWindowRow } from './route'

type Hooks = {
  show: () => void
  hide: () => void
  /** Runs if the data that the page shows may be outdated, though the user hasn't left the page. */
  renew: () => void
  unload: () => void
  pullDown: () => unknown
  reachBottom: () => void
  scroll: (top: number) => void
  barButton: (index: number) => void
  backPress: () => boolean | void
}
export type HookName = keyof Hooks
export type Hook<Name extends HookName> = Hooks[Name]
export type Methods = Record<string, (...values: never[]) => unknown>

/** What pages and sub-windows have in common. They are shown, hidden and closed, and run their hooks then. */
export interface PageWindow {
  readonly path: string
  readonly query: Query
  component?: Component
  visible: boolean
  closed: boolean
  style: CSSProperties
  /** The methods that the page above may call. */
  readonly offers: Methods
  /** Calls a method of `offers` and returns its result. If the window isn't drawn yet, the call waits until it is. */
  call(method: string, ...values: unknown[]): unknown
  on<Name extends HookName>(name: Name, hook: Hook<Name>): void
  hears(name: HookName): boolean
  /** Runs all hooks of this name, and returns their results. If one fails, all else goes on. */
  run<Name extends HookName>(name: Name, ...values: Parameters<Hook<Name>>): (ReturnType<Hook<Name>> | undefined)[]
  /** Call this when the window's view is in the document. Only from then on do the hooks `show` and `hide` run. */
  ready(): void
  show(): void
  hide(): void
  close(): void
}

export function createWindow(query: Query, row?: SubWindowRow): PageWindow {
  const hooks = new Map<HookName, Hook<HookName>[]>()
  let ready = false
  let late: [string, unknown[]][] = []

  const window = shallowReactive<PageWindow>({
    path: row?.path ?? '',
    query,
    visible: !!row && !row.popup,
    closed: false,
    style: row?.style ?? {},
    offers: {},
    call(method, ...values): unknown {
      if (ready) return (window.offers[method] as ((...values: unknown[]) => unknown) | undefined)?.(...values)
      late.push([method, values])
      return undefined
    },
    on(name, hook) {
      hooks.set(name, [...(hooks.get(name) ?? []), hook])
    },
    hears: name => hooks.has(name),
    run<Name extends HookName>(name: Name, ...values: Parameters<Hook<Name>>) {
      const named = (hooks.get(name) ?? []) as ((...values: Parameters<Hook<Name>>) => ReturnType<Hook<Name>>)[]
      return named.map(hook => {
        try {
          return hook(...values)
        } catch (error) {
          // Reported like any other error that nobody has caught.
          void Promise.reject(error)
          return undefined
        }
      })
    },
    ready() {
      ready = true
      for (const [method, values] of late) window.call(method, ...values)
      late = []
      if (window.visible) window.run('show')
    },
    show() {
      if (window.visible || window.closed) return
      window.visible = true
      if (ready) window.run('show')
    },
    hide() {
      if (!window.visible) return
      window.visible = false
      if (ready) window.run('hide')
    },
    close() {
      if (window.closed) return
      window.closed = true
      window.visible = false
      window.run('unload')
    },
  })
  return window
}
