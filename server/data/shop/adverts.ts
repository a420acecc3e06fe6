/** Advertisements of the shop. */
export const adverts = [
  {
    id: 1,
    title: '冬跑装备节',
    photo: 'track-dusk-sprint-zhe-wide-4',
    content: '<p>跑鞋满 299 减 40，跑步袜第二件半价。</p><p>到本月最后一天为止，券在商品页领取。</p>',
  },
  {
    id: 2,
    title: '去栖云山走走',
    photo: 'hills-spring-walk-ye-wide-6',
    content: '<p>徒步背包和水壶一起买，栖云户外包邮送到门口。</p>',
  },
  {
    id: 3,
    title: '球馆周末不打烊',
    photo: 'court-night-dribble-ke-wide-2',
    content: '<p>周六周日开到二十三点。</p>',
  },
]
