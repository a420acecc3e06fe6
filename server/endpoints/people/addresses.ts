import { endpoints, paged, recordOf, type Fields } from '../../api'
import { addressesOf, removeAddress, saveAddress, type Address } from '../../data/people/addresses'

export const addressRow = ({ isDefault, place, ...address }: Address) => ({
  ...address,
  default: isDefault ? 1 : 0,
  country: '中国',
  formatted_address: address.province + address.city + address.district,
  address_name: place,
})

function read({ name = '', mobile = '', province = '', city = '', district = '', ...more }: Fields) {
  const { address = '', address_name: place = '', adcode = '', citycode = '', location = '' } = more
  const isDefault = more.default === '1'
  return { name, mobile, province, city, district, address, place, adcode, citycode, location, isDefault }
}

export default endpoints({
  'GET /api/fenwshop/address/getaddress': ({ user, fields }) => paged(addressesOf(user.id).map(addressRow), fields),
  'POST /api/fenwshop/address/address': ({ user, fields }) => {
    const given = recordOf(fields.data)
    const id = fields.type === 'edit' ? Number(given.id) : undefined
    return addressRow(saveAddress(user.id, { id, ...read(given) }))
  },
  'POST /api/fenwshop/address/deladdress': ({ user, fields }) => removeAddress(user.id, Number(fields.id)),
})
