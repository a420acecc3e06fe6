import { refuse } from '../../refusal'
import { CITY, PROVINCE } from '../city'
import { sampleUsers } from '../people/people'

export interface Shop {
  id: number
  name: string
  /** Id of the shopkeeper. */
  staff: number
  photo: string
  /** Whether the platform itself runs the shop. */
  isOwn: boolean
  /** Where the shop sends its parcels from. */
  place: { province: string; city: string; district: string }
  bio: string
  scores: { goods: number; service: number; parcels: number }
  /** Number of followers in the sample data, besides the users who follow the shop in `marks`. */
  followers: number
  /** Price of a parcel. From `freeFrom` yuan on, it is free. */
  freight: { name: string; yuan: number; freeFrom?: number }
  /** Where buyers can fetch their orders. */
  counter?: { address: string; lat: number; lng: number }
  /** The shop's own categories of goods. */
  shelves: { id: number; name: string; within: { id: number; name: string }[] }[]
}

const SAMPLE_REGION = { province: PROVINCE, city: CITY }
const { mu, ye, ke } = sampleUsers

export const shops: Shop[] = [
  {
    id: 1,
    name: '鸢江体育用品',
    staff: mu.id,
    photo: 'goods-storefront-blue',
    isOwn: true,
    place: { ...SAMPLE_REGION, district: '鹭洲区' },
    bio: '开在望潮桥头的老店。跑鞋可以先穿着在门口跑两百米，不合脚就不买。',
    scores: { goods: 4.9, service: 4.8, parcels: 4.7 },
    followers: 12860,
    freight: { name: '全国包邮', yuan: 0 },
    counter: { address: '鹭洲区望潮大道12号', lat: 31.196, lng: 122.905 },
    shelves: [
      {
        id: 1,
        name: '跑者',
        within: [
          { id: 11, name: '跑鞋' },
          { id: 12, name: '跑步服' },
        ],
      },
      { id: 2, name: '在家练', within: [] },
    ],
  },
  {
    id: 2,
    name: '栖云户外运动装备旗舰店',
    staff: ye.id,
    photo: 'goods-mountains-mint',
    isOwn: false,
    place: { ...SAMPLE_REGION, district: '栖云区' },
    bio: '山脚下的小店。每样东西我们都背上栖云山走过一遍。',
    scores: { goods: 4.8, service: 4.9, parcels: 3.9 },
    followers: 3174,
    freight: { name: '满199包邮', yuan: 8, freeFrom: 199 },
    counter: { address: '栖云区云门路3号', lat: 31.262, lng: 122.842 },
    shelves: [
      {
        id: 3,
        name: '上山',
        within: [
          { id: 31, name: '背包' },
          { id: 32, name: '水壶' },
        ],
      },
      { id: 4, name: '越野跑', within: [] },
    ],
  },
  {
    id: 3,
    name: '大可爱球馆小店',
    staff: ke.id,
    photo: 'goods-basketball-sun',
    isOwn: false,
    place: { province: '浙江省', city: '杭州市', district: '西湖区' },
    bio: '打球的人开的店，球都拍过再寄。',
    scores: { goods: 4.6, service: 4.7, parcels: 4.5 },
    followers: 896,
    freight: { name: '快递 12 元', yuan: 12 },
    shelves: [{ id: 5, name: '篮球', within: [] }],
  },
]

export const shopOf = (id?: number | string) => shops.find(shop => shop.id === Number(id)) ?? refuse('店铺不存在')
