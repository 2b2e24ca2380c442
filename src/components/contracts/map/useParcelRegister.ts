import type { Feature } from 'geojson'
import L from 'leaflet'
import { nextTick, ref, shallowRef } from 'vue'
import { useErpCall, type ReadOptions } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import type { GisService, Reference } from '@/js/services/contracts/gis'
import { useGisStore } from '@/js/stores/gis'
import { useGisEditorStore } from '@/js/stores/gisEditor'
import { ringsOf } from './outline'

const extentOf = (bounds: L.LatLngBounds) => ({
  southWest: bounds.getSouthWest(),
  northEast: bounds.getNorthEast(),
})

/** The parcel register on a map: its overlay, the parcel under a tap, and the search by reference. */
export function useParcelRegister(map: L.Map, service: GisService | undefined, isDrawing: () => boolean) {
  const { read } = useErpCall()
  const gis = useGisStore()
  const editor = useGisEditorStore()
  const overlay = L.layerGroup()
  const found = L.layerGroup().addTo(map)
  const visibleSigpac = ref(false)
  /** The map's one popup shows the parcel that was tapped. */
  const popupContent = document.createElement('div')
  const shown = shallowRef<Feature[]>()
  const isPictureComing = ref(false)
  let imageUrl: string | undefined
  /** Without coverage each move of the map fails again. */
  let isFailureTold = false

  const tellFailure = () => void BkNotification.Alert(t('Gis.noAnswer'), t('common.error'))
  const ask = <Reply>(latest: string, call: () => Promise<Reply>, options?: ReadOptions) =>
    read(call, { latest, tellFailure, ...options })

  async function openPopup(content: Feature[], at: L.LatLng) {
    shown.value = content
    await nextTick()
    const maxHeight = map.getSize().y - 100
    map.openPopup(popupContent, at, {
      maxWidth: 40_000,
      minWidth: 200,
      maxHeight,
      offset: [0, 6],
      className: 'SIGPACPopup',
    })
  }

  async function showSigpacLayer() {
    const bounds = map.getBounds() // Not those at the reply: the map may have moved on.
    const url = service?.mapImageUrl(extentOf(bounds), map.getSize().x, map.getSize().y)
    if (!url || url === imageUrl) return
    isPictureComing.value = true
    // The picture is fetched after each move of the map, and must not hold up the next one.
    const source = await ask('overlay', () => editor.fetchSigpacMap(url).then(() => editor.sigpacMap), {
      preloader: false,
      tellFailure() {
        if (!isFailureTold) tellFailure()
        isFailureTold = true
      },
    })
    isPictureComing.value = false
    if (!source) return
    isFailureTold = false
    imageUrl = url
    overlay.clearLayers().addLayer(L.imageOverlay(source, bounds, { pmIgnore: true }))
  }

  async function showParcelAt({ latlng }: L.LeafletMouseEvent) {
    if (!service || !visibleSigpac.value || isDrawing()) return
    const url = service.featureInfoUrl(extentOf(map.getBounds()), latlng)
    const reply = await ask('parcel', () =>
      editor.fetchFeatureInfoSigpac(url).then(() => editor.featureInfoSigpac),
    )
    if (reply?.features?.length) await openPopup(reply.features, latlng)
  }

  async function sigpacSearch(reference: Reference) {
    map.closePopup() // Its parcel could be taken for the one that is found.
    const url = service!.referenceUrl(reference)
    const reply = await ask('search', () =>
      gis.fetchCurrentGeojsonFeature(url).then(() => gis.currentGeojsonFeature),
    )
    if (reply === undefined) return
    const ring = ringsOf(reply)?.[0]
    if (!ring) return BkNotification.Alert(t('Gis.notFound'))
    const line = L.polyline(L.GeoJSON.coordsToLatLngs(ring), { color: 'red', pmIgnore: true })
    found.clearLayers().addLayer(line)
    map.fitBounds(line.getBounds())
  }

  const refresh = () => visibleSigpac.value && !isDrawing() && showSigpacLayer()
  overlay.on('add remove', ({ type }) => {
    visibleSigpac.value = type === 'add'
    void refresh()
  })
  map.on('click', showParcelAt).on('moveend', refresh)

  return {
    overlay,
    visibleSigpac,
    popupContent,
    shown,
    isPictureComing,
    showSigpacLayer,
    sigpacSearch,
  }
}
