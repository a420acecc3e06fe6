/** Lists of songs for running. The files are in server/songs; scripts/make-sounds.ts makes them. */
export const songLists = [
  { id: 1, title: '清晨 170 步频', photo: 'hills-dusk-6', songs: ['dawn', 'tide', 'bridge', 'heron'] },
  { id: 2, title: '江边慢跑', photo: 'river-dawn-4', songs: ['willow', 'lake'] },
  { id: 3, title: '环东屿骑行', photo: 'road-spring-2', songs: ['lamps', 'willow', 'dawn'] },
]
