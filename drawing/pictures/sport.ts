import { duo, glyph, goods } from '../icons'
import { code, logo } from '../logo'
import { brightControl, call, card, coin, control, here, pin } from '../marks'
import { PEOPLE } from '../people'
import { blueField, scene } from '../scene'
import { box, drawing, nested, type Picture } from '../svg'

const { zhe, man, qing, lu } = PEOPLE
const RED = '#c9281e'

/** A button on a map. */
const onMap = (icon: string, size = 44) => coin(glyph(icon, 'ink', size * 0.5), '#fff', size)

const pause = brightControl('pause-fill')
const resume = brightControl('play-fill')
const end = control('stop-fill', RED, 72)
const gear = glyph('gear-six-fill', 'white')
const skipBack = glyph('skip-back-fill', 'ink', 32)
const skipForward = glyph('skip-forward-fill', 'ink', 32)
const star = glyph('star-fill', 'pale', 20)
const starred = glyph('star-fill', 'sun', 20)

/** The QR code for downloading the app. A real one at public/static/app.png replaces it. */
const download = code('https://quenlo.example/app', 86)

const runner = scene({
  width: 150,
  height: 109,
  place: 'river',
  seed: 3,
  people: [{ pose: 'jog', x: 0.46, size: 0.7, ...lu }],
})

export const sport: Record<string, Picture> = {
  // Plans and courses
  '/static/sport/trainBanner.png': scene({
    width: 343,
    height: 120,
    place: 'room',
    seed: 6,
    people: [
      { pose: 'squat', x: 0.35, size: 0.8, ...qing },
      { pose: 'stretch', x: 0.68, size: 0.8, ...man },
    ],
  }),

  // Sport tab
  '/static/SportsRoute/man.png': glyph('person-simple-run-bold', 'white', 30),
  '/static/SportsRoute/foot.png': glyph('person-simple-hike-bold', 'white', 30),
  '/static/SportsRoute/qixing.png': glyph('person-simple-bike-bold', 'white', 30),
  '/static/SportsRoute/music.png': glyph('music-notes-fill', 'white', 22),
  '/static/SportsRoute/set.png': glyph('gear-six-fill', 'white', 22),
  '/static/SportsRoute/target.png': duo('target'),
  '/static/SportsRoute/map.png': duo('map-trifold'),

  // Running
  '/static/sport/lock.png': control('lock-fill'),
  '/static/sport/stopButton.png': pause,
  '/static/sport/runButton.png': resume,
  '/static/sport/toMap.png': control('map-trifold-fill'),
  '/static/sport/closeImg.png': onMap('x-bold'),
  '/static/sport/resavePosition.png': onMap('crosshair-simple'),
  '/static/sport/sportStartSetting.png': gear,
  '/static/sport/sportStartSos.png': call('SOS', RED),
  '/static/sport/voiceTop.png': skipBack,
  '/static/sport/voiceDown.png': skipForward,
  '/static/sport/musicPlay.png': control('play-fill', '#165fe8'),
  '/static/sport/musicPause.png': control('pause-fill', '#165fe8'),
  '/static/onlineMarathon/sports/pause.png': pause,
  '/static/onlineMarathon/sports/restore.png': resume,
  '/static/onlineMarathon/sports/permission_location.png': scene({
    width: 240,
    height: 160,
    radius: 20,
    place: 'road',
    seed: 11,
    people: [{ pose: 'jog', x: 0.4, size: 0.7, ...qing }],
  }),

  // On the map
  '/static/sport/startImg.png': pin('flag-fill', '#0b8f70'),
  '/static/sport/endImg.png': pin('flag-checkered-fill', '#e5352b'),
  '/static/sport/startMap.png': pin('person-simple-run-bold', '#165fe8'),
  '/static/sport/endMap.png': here('#165fe8'),
  '/static/sport/end.png': pin('flag-checkered-fill', '#e5352b', 40, 48),
  '/static/onlineMarathon/sports/target_start.png': pin('play-fill', '#0b8fb8'),
  '/static/onlineMarathon/sports/target_end.png': pin('stop-fill', '#7a5bff'),

  // After the run
  '/static/mararhon/line.png': drawing(292, 3, box(0, 1, 292, 1, '#e6ecf6')),
  '/static/app.png': download,
  '/static/my/logo.png': logo(50),
  '/static/my/about/logo.png': logo(80),
  '/static/image/left.png': onMap('caret-left-bold'),
  '/static/mararhon/error.png': glyph('x-circle', 'white', 32),

  // Treadmill
  '/static/sport/treadmill/miniIcon.png': glyph('info', 'white', 18),
  '/static/sport/treadmill/recommended.png': goods('device-mobile', 'blue', 110),
  '/static/sport/treadmill/test.png': goods('bluetooth', 'mint', 110),
  '/static/sport/treadmill/suspended.png': pause,
  '/static/sport/treadmill/end.png': end,
  '/static/sport/treadmillend/bgImg.png': blueField({
    width: 375,
    height: 260,
    bend: { x: 400, y: 420, radius: 150, lane: 30 },
    people: [{ pose: 'run', x: 282, y: 238, size: 150, ...man }],
  }),
  '/static/sport/treadmillshare/bg.png': card(348.5, 230, '#1b2a56', '#111c3d'),
  '/static/sport/treadmillshare/download.png': drawing(
    348.5,
    109,
    box(0, 0, 349, 109, '#fff') + nested(logo(48), 18, 30) + nested(runner, 84, 0) + nested(download, 250, 11.5),
    { radius: 16 },
  ),

  // The older pages for running, which begin with `sport/sport`. Newer pages use `startRun` and `stop`, too.
  '/static/sport/path.png': scene({
    width: 343,
    height: 200,
    radius: 16,
    place: 'road',
    tone: 'spring',
    seed: 4,
    people: [{ pose: 'jog', x: 0.45, size: 0.7, ...zhe }],
  }),
  '/static/sport/start.png': call('GO', '#165fe8', 92),
  '/static/sport/set.png': coin(glyph('gear-six'), '#e9f2ff'),
  '/static/sport/timing.png': coin(glyph('timer'), '#e9f2ff'),
  '/static/sport/startRun.png': resume,
  '/static/sport/pause.png': pause,
  '/static/sport/stop.png': end,
  '/static/sport/setRun.png': gear,
  '/static/sport/marathonSet.png': onMap('gear-six'),
  '/static/sport/camera.png': onMap('camera'),
  '/static/sport/quit.png': glyph('sign-out', 'white', 20),
  '/static/sport/sos.png': glyph('siren', 'white', 20),

  // Videos and stars
  '/static/sport/plan/videoPlay.png': coin(glyph('play-fill', 'white', 20), '#0e1c3fbd', 40),
  '/static/sport/plan/star.png': starred,
  '/static/sport/plan/star2.png': star,
  '/static/SportsRoute/starActive.png': starred,
  '/static/SportsRoute/star.png': star,

  // Routes
  '/static/SportsRoute/path.png': scene({ place: 'hills', tone: 'spring', seed: 5 }),
  '/static/SportsRoute/mark.png': glyph('map-pin', 'soft', 16),
  '/static/SportsRoute/left.png': onMap('caret-left-bold', 40),
  '/static/SportsRoute/map-btn.png': onMap('crosshair-simple', 48),
  '/static/SportsRoute/distance.png': duo('map-trifold'),
  '/static/SportsRoute/close.png': glyph('x', 'soft', 22),
  '/static/SportsRoute/commented.png': glyph('chat-circle', 'soft', 20),
  '/static/SportsRoute/fabulous.png': glyph('heart', 'soft', 20),
  '/static/SportsRoute/fabulous-active.png': glyph('heart-fill', 'red', 20),
  '/static/SportsRoute/run.png': coin(glyph('person-simple-run-bold', 'white', 34), '#165fe8', 64),
  '/static/SportsRoute/walk.png': coin(glyph('person-simple-hike-bold', 'white', 34), '#0b8f70', 64),
  '/static/sport/race.png': coin(glyph('medal-bold', 'white', 34), '#7a5bff', 64),
  '/static/SportsRoute/cycling.png': coin(glyph('person-simple-bike-bold', 'white', 34), '#7a5bff', 64),
}
