import { endpoints, say, replyWithBody } from '../../api'
import { timeText } from '../../data/dates'
import { lockerRentalsOf, useCabinet } from '../../data/places/lockers'

export default endpoints({
  'POST /api/v1/lockers/User_Lattice/lockers': ({ user }) => {
    const rows = lockerRentalsOf(user.id).map(({ cabinet, number, password, stored, taken }) => ({
      name: cabinet.name,
      gred_num: `${number}号`,
      ...(taken
        ? { time_save: timeText(stored), time_take: timeText(taken) }
        : { load_time: timeText(stored), password }),
    }))
    return replyWithBody({
      code: 1,
      msg: '',
      data: rows.filter(row => 'time_take' in row),
      lockers: rows.filter(row => 'password' in row),
    })
  },
  'POST /api/v1/lockers/Device/qrcode': ({ user, fields: { device_id = '', qrcode_token = '' } }) => {
    const { number, taken } = useCabinet(user.id, device_id, qrcode_token)
    return say(taken ? `${number}号柜已打开，请取出物品` : `${number}号柜已打开，请放入物品并关好柜门`)
  },
})
