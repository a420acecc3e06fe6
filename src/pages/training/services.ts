import type { Component } from 'vue'
import Study from '~icons/ph/book-open-text-fill'
import Names from '~icons/ph/list-magnifying-glass-fill'
import Notice from '~icons/ph/megaphone-fill'
import Rules from '~icons/ph/scroll-fill'
import Enrol from '~icons/ph/user-plus-fill'

/** A service in a menu, with a short description. */
export interface Service {
  title: string
  note: string
  icon?: Component
}

const iconsByEnding: Record<string, Component> = {
  注册: Enrol,
  学习: Study,
  名录: Names,
  公示: Notice,
  标准: Rules,
  制度: Rules,
}

const toServices = (rows: readonly (readonly [title: string, note: string])[]): Service[] =>
  rows.map(([title, note]) => ({ title, note, icon: iconsByEnding[title.slice(-2)] }))

export const athleteServices = toServices([
  ['青少年运动员注册', '青少年运动员线上注册窗口'],
  ['青少年运动员公示', '青少年运动员线上公示窗口'],
  ['运动员等级评定标准', '运动员等级评定标准公示窗口'],
])

export const refereeServices = toServices([
  ['裁判注册', '提供裁判员注册和个人管理服务'],
  ['裁判学习', '提供裁判知识库在线学习服务'],
  ['裁判名录', '提供裁判员名录库查询服务'],
  ['规章制度', '提供裁判员管理的规章制度及管理要求'],
])

export const coachServices = toServices([
  ['教练员注册', '提供教练员注册和个人管理服务'],
  ['教练员学习', '提供教练员知识库在线学习服务'],
  ['教练员名录', '提供教练员名录库查询服务'],
])
