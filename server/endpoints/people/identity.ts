import { endpoints, open, refuse, say, replyWithBody } from '../../api'
import { altitudeOf } from '../../map/places'
import { entryOf } from '../../data/events/entries'
import { files } from '../../data/files'
import { idNumber, people, personOf, sampleUsers, type Identity, type Person } from '../../data/people/people'
import { addCheckedPerson } from '../../data/raceday/companions'
import { dutiesOf } from '../../data/raceday/staff'

/** The AI service has its own format for replies. */
const result = (msg: string, data: object = {}) => replyWithBody({ result: { code: 200, msg }, data })
const failure = (msg: string) => replyWithBody({ result: { code: 400, msg }, data: {} })

/** Shows the first and last character, and stars between them. */
const masked = (text: string) =>
  text[0] + '*'.repeat(Math.max(text.length - 2, 1)) + (text.length > 2 ? text.at(-1) : '')

const isIdNumber = (text: string) =>
  /^[1-9]\d{5}(18|19|20)\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/.test(text)

const isSame = (a: Identity, b: Pick<Identity, 'realname' | 'card'>) => a.realname === b.realname && a.card === b.card

/** Whether the picture has been uploaded. The mock server doesn't examine what it shows. */
const hasPicture = (address = '') => URL.canParse(address) && !!files.read(new URL(address).pathname)

/** The runner whom the mock server names when the staff of a race scan a face, a card, a bib or a pass. */
const sampleRunner = sampleUsers.gu
const handsOutGoods = (person: Person) =>
  !!person.identity?.isMatched && dutiesOf(person.id).some(duty => duty.class === 'goods')

/** Reads text from a photo. Type 1 is a test report, 2 a vaccination record, 3 a runner's number. */
const readCharacters = open(({ fields: { user_id, img_url, type } }) => {
  const name = personOf(user_id)?.identity?.realname ?? '程示例'
  const contents: Partial<Record<string, unknown>> = {
    1: { name, res: '阴性' },
    2: { name, end_time: '2026-03-18' },
    3: entryOf(sampleRunner.id, 6)?.number,
  }
  if (!hasPicture(img_url) || !contents[type ?? '']) return failure('照片读取失败，请重新拍摄')
  return result('识别成功（示例数据）', { content: contents[type ?? ''] })
})

export default endpoints({
  'POST /api/v1/my/Config/isRealname': ({ user: { identity } }) => {
    if (!identity?.isMatched) refuse('未实名认证')
    return say('已实名认证', { realname: masked(identity.realname), card: masked(identity.card) })
  },
  'POST /api/v1/my/Config/formRealname': ({ user, fields }) => {
    const { realname = '', card = '', sex = '', nation = '' } = fields
    if (!realname || !isIdNumber(card)) refuse('姓名或身份证号码不正确')
    const filed = { realname, card: card.toUpperCase(), sex, nation }
    if (
      people.some(({ identity }) => identity?.isMatched && identity.card === filed.card && identity !== user.identity)
    ) {
      refuse('此身份已实名认证')
    }
    if (user.identity?.isMatched && !isSame(user.identity, filed)) refuse('账户已实名认证')
    user.identity = { ...filed, isMatched: user.identity?.isMatched ?? false }
    return say('提交成功')
  },
  'POST /api/face/info': ({ user: { identity } }) =>
    identity?.isMatched ? { realname: identity.realname, card: identity.card } : null,

  'POST /ai/face/aliOssUpload': open(async ({ files: [file], request }) => {
    if (!file) return failure('未上传照片')
    const kept = await files.store(file)
    return 'fault' in kept ? failure(kept.fault) : result('上传成功', { url: new URL(kept.path, request.url).href })
  }),
  'GET /ai/recognize_identity_card/getData': open(({ fields: { user_id, img_url, side } }) => {
    const user = personOf(user_id)
    if (!user || !hasPicture(img_url)) return failure('照片读取失败，请重新拍摄')
    const person = handsOutGoods(user) ? sampleRunner : user
    if (side === 'back') {
      return result('识别成功（示例数据）', {
        backResult: { startDate: '20110222', endDate: '20310222', issue: 'Quenlo市公安局' },
      })
    }
    const { realname = '程示例', card = idNumber(person), sex = '男', nation = '汉' } = person.identity ?? {}
    return result('识别成功（示例数据）', {
      frontResult: { name: realname, gender: sex, nationality: nation, birthDate: card.slice(6, 14), IDNumber: card },
    })
  }),
  'POST /ai/recognize_identity_card/verifySelfieIdNumber': open(({ fields }) => {
    const { user_id, idcard = '', realname = '', img_url } = fields
    const identity = personOf(user_id)?.identity
    if (!hasPicture(img_url)) return failure('照片读取失败，请重新拍摄')
    if (!identity || !isSame(identity, { realname, card: idcard.toUpperCase() })) return failure('人脸与身份信息不匹配')
    identity.isMatched = true
    return result('认证成功')
  }),
  'GET /ai/face/checkFace': open(({ fields: { img_url } }) =>
    hasPicture(img_url) ? result('识别成功（示例数据）', { card: idNumber(sampleRunner) }) : failure('没有识别到人脸'),
  ),
  'GET /ai/nerlu/getUserInfo': open(({ fields: { code = '' } }) =>
    /过期|expired/i.test(code)
      ? failure('通行码已过期，请刷新后再出示')
      : result('', { idcard: isIdNumber(code) ? code : idNumber(sampleRunner) }),
  ),
  'GET /ai/recognize_character/getDataCommon': readCharacters,
  'POST /ai/recognize_character/getDataCommon': readCharacters,
  'POST /ai/recognize_identity_card/userTogetherRealnameAuth': open(({ fields }) => {
    const { idcard = '', realname, img_url, phone = '', user_id } = fields
    if (!hasPicture(img_url)) return failure('照片读取失败，请重新拍摄')
    if (!realname || !isIdNumber(idcard)) return failure('姓名或身份证号码不正确')
    return result('认证成功', {
      auth_id: addCheckedPerson({ by: Number(user_id), realname, card: idcard.toUpperCase(), phone }),
    })
  }),
  'POST /ai/altitude/getData': open(({ fields: { lng, lat } }) =>
    result('', { altitude: altitudeOf([Number(lng), Number(lat)]) }),
  ),

  'POST /addons/match/sign_up/info': ({ user: { entrant } }) =>
    entrant ? { ...entrant, health_report_list: entrant.health_report ? [entrant.health_report] : [] } : null,
  'POST /addons/match/sign_up/create': ({ user, fields }) => {
    const { __token__, ...card } = fields
    user.entrant = { ...user.entrant, ...card }
    return say('保存成功')
  },
})
