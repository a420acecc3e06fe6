import { duo, glyph, goods, tile } from '../icons'
import { code } from '../logo'
import { call, coin, control, here, pin, slot, stamp, verdict } from '../marks'
import { box, drawing, type Picture } from '../svg'

// Stamps for the state of tasks and requests. The pages write the state beside them.
const waiting = stamp('hourglass-medium', 'sun')
const agreed = stamp('check-bold', 'mint')
const refused = stamp('x-bold', 'red')
const over = stamp('flag-checkered', 'soft')

export const duty: Record<string, Picture> = {
  // Workbench
  '/static/workbench/home.png': glyph('house', 'soft', 26),
  '/static/workbench/home2.png': glyph('house-fill', 'blue', 26),
  '/static/workbench/workbench.png': glyph('briefcase', 'soft', 26),
  '/static/workbench/workbench2.png': glyph('briefcase-fill', 'blue', 26),
  '/static/workbench/bottom1.png': glyph('caret-down-fill', 'soft', 14),
  '/static/workbench/message.png': coin(glyph('chat-circle-dots-fill', 'white', 26), '#165fe8'),
  '/static/workbench/alarm.png': glyph('alarm-fill', 'red', 20),
  '/static/workbench/training.png': duo('monitor-play'),
  '/static/workbench/offlineTraining.png': duo('chalkboard-teacher', 'mint'),
  '/static/workbench/test.png': duo('exam', 'violet'),
  '/static/workbench/task.png': duo('list-checks', 'sun'),
  '/static/workbench/violations.png': duo('warning', 'coral'),
  '/static/workbench/criminalRecord.png': duo('files'),
  '/static/workbench/absences.png': duo('user-minus', 'sun'),
  '/static/workbench/emergency.png': duo('siren', 'coral'),
  '/static/workbench/penalty.png': duo('gavel', 'violet'),
  '/static/workbench/problem.png': duo('chat-centered-text', 'mint'),
  '/static/workbench/leadThing.png': duo('t-shirt'),
  '/static/workbench/toLoad.png': duo('suitcase', 'sun'),
  '/static/workbench/packageLead.png': duo('gift', 'coral'),
  '/static/workbench/materialsMana.png': duo('package', 'violet'),
  '/static/workbench/depot.png': duo('drop', 'blue'),
  '/static/workbench/signin.png': duo('map-pin-area', 'mint'),
  '/static/workbench/road.png': duo('traffic-cone', 'coral'),
  '/static/my/workbench/report.png': glyph('clipboard-text', 'blue', 22),
  '/static/my/workbench/play.png': coin(glyph('play-fill', 'white', 20), '#0e1c3fbd', 40),
  '/static/my/workbench/black.png': drawing(110, 110, box(0, 0, 110, 110, '#0e1c3f', { radius: 10 })),

  // Duty points and positions
  '/static/workbench/marker1.png': pin('flag-pennant-fill', '#f99138'),
  '/static/workbench/marker2.png': pin('flag-pennant-fill', '#467eff'),
  '/static/workbench/marker3.png': pin('flag-pennant-fill', '#f14646'),
  '/static/my/contestantInfoDesk/player.png': here('#165fe8'),
  '/static/my/contestantInfoDesk/map-marker.png': pin('map-pin-fill', '#165fe8'),
  '/static/my/contestantInfoDesk/startPoint.png': pin('flag-fill', '#0b8f70'),
  '/static/my/contestantInfoDesk/endPoint.png': pin('flag-checkered-fill', '#e5352b'),

  // Stamps for the state of tasks, roads, reports and applications
  '/static/my/workbench/noStart.png': waiting,
  '/static/my/workbench/starting.png': stamp('person-simple-run-bold', 'blue'),
  '/static/my/workbench/pause.png': stamp('pause-fill', 'sun'),
  '/static/my/workbench/end.png': over,
  '/static/my/workbench/daifeng.png': waiting,
  '/static/my/workbench/yifeng.png': stamp('lock-simple-fill', 'red'),
  '/static/my/workbench/jiefeng.png': stamp('lock-simple-open-fill', 'mint'),
  '/static/workbench/arbitrat1.png': waiting,
  '/static/workbench/arbitrat2.png': agreed,
  '/static/workbench/arbitrat3.png': refused,
  '/static/workbench/arbitrat4.png': stamp('gavel-fill', 'mint'),
  '/static/workbench/arbitrat5.png': stamp('gavel-fill', 'red'),
  '/static/my/gameTong/NATstatus1.png': waiting,
  '/static/my/gameTong/NATstatus2.png': refused,
  '/static/my/gameTong/NATstatus3.png': agreed,

  // Handing out and storing goods
  '/static/workbench/qrCode.png': tile('qr-code', 'blue'),
  '/static/workbench/idCard.png': tile('identification-card', 'mint'),
  '/static/workbench/veriface.png': tile('scan-smiley', 'violet'),
  '/static/workbench/lineCode.png': tile('barcode', 'sun'),
  '/static/workbench/ocr.png': tile('scan', 'coral'),
  '/static/workbench/stockIn.png': tile('tray-arrow-down', 'mint', 64),
  '/static/workbench/stockOut.png': tile('tray-arrow-up', 'sun', 64),
  '/static/workbench/materialReport.png': tile('clipboard-text', 'blue'),
  '/static/workbench/materialRecord.png': tile('list-checks', 'mint'),
  '/static/workbench/ofApplication.png': tile('note-pencil', 'sun'),
  '/static/workbench/applicationRecord.png': tile('files', 'violet'),

  // Volunteers
  '/static/workbench/qualification.png': duo('certificate', 'coral'),
  '/static/workbench/signinRecord.png': duo('clipboard-text', 'mint'),
  '/static/workbench/grade.png': duo('chart-bar', 'sun'),
  '/static/workbench/receiveGoods.png': duo('package', 'violet'),
  '/static/workbench/subsidiesApply.png': duo('hand-coins', 'sun'),
  '/static/workbench/img.png': slot('image', 72),
  '/static/my/address.png': glyph('map-pin', 'soft', 18),

  // Contestants' service desk
  '/static/my/equipment.png': duo('t-shirt'),
  '/static/my/register.png': duo('suitcase', 'sun'),
  '/static/my/roll.png': duo('clipboard-text', 'mint'),
  '/static/my/navigation.png': duo('navigation-arrow'),
  '/static/my/package.png': duo('gift', 'coral'),
  '/static/my/contestantInfoDesk/certificate.png': duo('certificate', 'sun'),
  '/static/my/report.png': duo('warning', 'coral'),
  '/static/my/reportRecord.png': duo('files', 'violet'),
  '/static/my/feedback.png': duo('chat-centered-text', 'mint'),
  '/static/my/clock.png': duo('first-aid-kit', 'coral'),
  '/static/my/contestantInfoDesk/right.png': verdict('check-bold', '#0b8f70'),
  '/static/my/contestantInfoDesk/error.png': verdict('x-bold', '#d8322a'),

  // In the race
  '/static/my/contestantInfoDesk/back.png': control('caret-left-bold'),
  '/static/my/contestantInfoDesk/quit.png': glyph('sign-out', 'white'),
  '/static/my/contestantInfoDesk/sos.png': call('SOS', '#c9281e'),
  '/static/my/contestantInfoDesk/set2.png': glyph('gear-six-fill', 'white'),
  '/static/my/contestantInfoDesk/set.png': coin(glyph('gear-six', 'ink', 22), '#fff', 44),
  '/static/my/contestantInfoDesk/refresh.png': glyph('arrows-clockwise', 'white', 20),

  // Event pass
  '/static/my/gameTong/eye.png': glyph('eye', 'white', 22),
  '/static/my/gameTong/eye2.png': glyph('eye-closed', 'white', 22),
  '/static/my/gameTong/ticketBind.png': stamp('ticket-fill', '#ffd233'),
  '/static/my/gameTong/greenCode.png': code('Quenlo体育', 200, '#0b8f70'),
  '/static/my/gameTong/service0.png': duo('t-shirt', 'blue', 32),
  '/static/my/gameTong/service1.png': duo('suitcase', 'sun', 32),
  '/static/my/gameTong/service2.png': duo('clipboard-text', 'mint', 32),
  '/static/my/gameTong/service3.png': duo('gift', 'coral', 32),
  '/static/my/gameTong/service4.png': duo('suitcase-rolling', 'violet', 32),
  '/static/my/gameTong/ticket.png': duo('ticket', 'sun'),
  '/static/my/gameTong/entourage.png': duo('users-three', 'blue'),
  '/static/my/gameTong/audit.png': duo('seal-check', 'mint'),
  '/static/my/gameTong/auto.png': goods('file-text', 'mint', 110),
  '/static/my/gameTong/correct.png': glyph('check-circle-fill', 'mint'),
  '/static/my/gameTong/warning2.png': glyph('warning-circle-fill', 'sun'),
  '/static/my/gameTong/warning3.png': glyph('warning-fill', 'red'),
}
