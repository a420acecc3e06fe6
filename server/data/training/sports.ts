/** The sports from which people choose their favourites when they join. */
export const sports = [
  { id: 1, title: '跑步', picture: 'run' },
  { id: 2, title: '徒步', picture: 'walk' },
  { id: 3, title: '骑行', picture: 'ride' },
  { id: 4, title: '篮球', picture: 'basketball' },
  { id: 5, title: '游泳', picture: 'swim' },
  { id: 6, title: '羽毛球', picture: 'badminton' },
  { id: 7, title: '健身', picture: 'gym' },
  { id: 8, title: '跳绳', picture: 'rope' },
  { id: 9, title: '太极', picture: 'taichi' },
  { id: 10, title: '足球', picture: 'football' },
  { id: 11, title: '乒乓球', picture: 'table-tennis' },
  { id: 12, title: '瑜伽', picture: 'yoga' },
]
