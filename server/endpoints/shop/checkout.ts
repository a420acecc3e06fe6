import { endpoints, listOf, photoUrl, recordOf, recordsOf, refuse, type Fields } from '../../api'
import { addressesOf, addressOf } from '../../data/people/addresses'
import { type DeliveryMethod, photoOf } from '../../data/shop/goods'
import {
  basketsOf,
  buy,
  costOf,
  freightOf,
  goodsSum,
  payTextOf,
  purchaseOf,
  type Basket,
  type Purchase,
} from '../../data/shop/purchases'
import { addressRow } from '../people/addresses'

export const deliveryMethodOf = (code?: string): DeliveryMethod => (code === '2' ? 'counter' : 'courier')

const wantedOf = (rows: Fields[]) =>
  rows.map(({ goods_id, sku_id, number }) => ({ goods: goods_id, sku: sku_id, number }))

const lineOf = ({ goods, sku, number }: Basket['lines'][number]) => ({
  id: goods.id,
  title: goods.title,
  image: photoUrl(photoOf(goods, sku)),
  sku: { id: sku.id, price: sku.price.toFixed(2), difference: sku.options, stock: sku.stock },
  number,
  freight_id: goods.shop.id,
  shop_category_id: goods.shelf,
  delivery_method: goods.deliveryMethods.map(method => (method === 'courier' ? 1 : 2)).join(','),
})

const piecesOf = ({ lines }: Basket) => lines.reduce((sum, { number }) => sum + number, 0)

const basketRow = (basket: Basket, deliveryMethod: DeliveryMethod) => ({
  shop_id: basket.shop.id,
  shop_name: basket.shop.name,
  products: basket.lines.map(lineOf),
  freight: { name: basket.shop.freight.name, price: freightOf(basket, deliveryMethod).toFixed(2) },
  freight_price_bak: freightOf(basket, deliveryMethod).toFixed(2),
  order_price: goodsSum(basket).toFixed(2),
  sub_price: costOf(basket, deliveryMethod).sum.toFixed(2),
  number: piecesOf(basket),
  coupon: [],
  remarks: '',
})

export const owedRow = ({ order }: Purchase) => ({
  order_id: order.id,
  order_no: order.number,
  price: order.yuan.toFixed(2),
})

export default endpoints({
  'POST /api/fenwshop/order/getOrderGoodsList': ({ user, fields }) => {
    const wanted = recordsOf(fields.data)
    const baskets = basketsOf(wantedOf(wanted))
    const lists = baskets.map(basket => basketRow(basket, deliveryMethodOf(wanted[0]?.delivery_method)))
    const counter = baskets[0]?.shop.counter
    const address = fields.address_id ? addressOf(user.id, Number(fields.address_id)) : addressesOf(user.id)[0]
    return {
      orderData: {
        lists,
        statis: {
          allnum: baskets.reduce((sum, basket) => sum + piecesOf(basket), 0),
          allsub: lists.reduce((sum, { sub_price }) => sum + Number(sub_price), 0).toFixed(2),
        },
      },
      shopAddr: counter?.address ?? '',
      avatar: baskets[0] ? photoUrl(baskets[0].shop.photo) : '',
      lat: counter?.lat ?? '',
      lng: counter?.lng ?? '',
      addressData: address ? addressRow(address) : null,
    }
  },
  'POST /api/fenwshop/order/addOrder': ({ user, fields }) => {
    const { lists, address_id, delivery_method } = recordOf(fields.order)
    if (!address_id) refuse('请填写地址')
    const requests = recordsOf(lists).map(({ products, coupon_id, remarks }) => {
      const [basket, ...others] = basketsOf(wantedOf(recordsOf(products)))
      if (!basket || others.length) refuse('订单异常')
      return { basket, coupon: Number(coupon_id), note: remarks }
    })
    if (!requests.length) refuse('订单异常')
    const terms = { deliveryMethod: deliveryMethodOf(delivery_method), address: addressOf(user.id, Number(address_id)) }
    return buy(user.id, requests, terms).map(owedRow)
  },
  'POST /api/fenwshop/pay/getPay': ({ user, fields }) => owedRow(purchaseOf(user.id, fields.order_id)),
  'POST /api/fenwshop/pay/payment': ({ user, fields: { order_id = '' } }) =>
    payTextOf(listOf(order_id).map(id => purchaseOf(user.id, id))),
})
