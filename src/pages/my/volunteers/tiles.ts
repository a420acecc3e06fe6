const tile = (name: string, icon: string, url: string, query = {}) => ({
  name,
  icon: `/static/workbench/${icon}.png`,
  url,
  query,
})

/** Tiles of the volunteers' page that concern all events. */
export const recordTiles = [
  tile('志愿者证书', 'qualification', './volunteerCertificate'),
  tile('志愿者记录', 'signinRecord', './volunteerRecord'),
]

/** Tiles of the volunteers' page that concern the event chosen there. */
export const eventTiles = [
  tile('线上培训', 'training', '../workbench/onlineTraining', { type: 'volunteer' }),
  tile('线下培训', 'offlineTraining', './offlineTraining', { type: 4 }),
  tile('在线考核', 'test', '../workbench/onlineInspection', { type: 'volunteer' }),
  tile('我的成绩', 'grade', './myGrades'),
  tile('物资领取', 'receiveGoods', './receiveGoods'),
  tile('补贴申请', 'subsidiesApply', './subsidiesApply'),
]
