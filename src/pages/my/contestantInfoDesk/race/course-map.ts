import { computed, type Ref } from 'vue'
import { useContent } from '@/ui/page/content'
import type { MapCircle, MapLine, MapMarker } from '@/ui/maps/map'
import type { Point } from '@/ui/maps/geometry'
import { snapToCourse, type LatLng } from './course'
import { useRace } from './race'
import { loadRoute } from './route'

export const pointOf = ({ lat, lng }: LatLng): Point => ({ latitude: Number(lat), longitude: Number(lng) })
const marker = (id: number, iconPath: string, place: LatLng): MapMarker => ({
  id,
  iconPath,
  width: 36,
  height: 36,
  ...pointOf(place),
})
const icon = (name: string) => `/static/my/contestantInfoDesk/${name}.png`

/** The course on the map, with its spots and its runner. */
export function useCourseMap(here: Ref<LatLng | undefined>) {
  const race = useRace()
  const route = useContent(() => loadRoute(race))

  const line = computed(() => route.data?.min_spot.map(pointOf) ?? [])
  const runner = computed<MapMarker[]>(() => {
    if (!here.value) return []
    const place = route.data ? snapToCourse(here.value, route.data) : here.value
    return [{ ...marker(2, icon('player'), place), anchor: { x: 0.5, y: 0.5 } }]
  })
  const spots = computed(() =>
    (route.data?.spot ?? []).map(({ address: [lat, lng], image, name }) => ({ place: { lat, lng }, image, name })),
  )
  return {
    route,
    line,
    lines: computed<MapLine[]>(() => [{ points: line.value, color: '#2983FF', width: 10, arrowLine: true }]),
    circles: computed<MapCircle[]>(() =>
      spots.value.map(({ place }) => ({ ...pointOf(place), radius: 1, color: '#000', fillColor: '#000' })),
    ),
    markers: computed<MapMarker[]>(() => {
      const { min_spot: ends = [] } = route.data ?? {}
      const [start, finish] = [ends[0], ends.at(-1)]
      return [
        ...spots.value.map(({ place, image, name }, at) => ({ ...marker(at + 3, image, place), title: name })),
        ...(start ? [marker(0, icon('startPoint'), start)] : []),
        ...(finish ? [marker(1, icon('endPoint'), finish)] : []),
        ...runner.value,
      ]
    }),
  }
}
