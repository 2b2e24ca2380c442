/*
 * Lists the access devices with a tick for each, and gives the ticked ones another activity.
 * `sendActividad` reads the devices anew before it writes, as whole records are sent and an old
 * copy would overwrite newer values. After an accepted change the ticks are removed first and the
 * list is reloaded second, because a reload carries the ticks over.
 */
import { findRecord } from '@tillora/common/entidad'
import type { ActividadProduccion, DispositivoAcceso } from '@tillora/common/production/presencia'
import { computed, ref } from 'vue'
import { byToast, useErpCall, type ErpCall, type ErpSteps, type Subject } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callAccessDeviceList,
  callChangeActivityProductionDevice,
} from '@/js/services/presence/accessDevices'

export type AccessDevice = DispositivoAcceso & { checked: boolean }

export const subjectOf = ({ Id }: DispositivoAcceso): Subject => `dispositivo:${Id}`

/** The devices themselves stay as they are. Whether the ERP has accepted; `onAccepted` also hears it when nobody waits. */
export async function sendActividad(
  erp: ErpCall,
  devices: DispositivoAcceso[],
  ActividadProduccion: ActividadProduccion,
  onAccepted?: () => void,
) {
  const options = { preloader: t('presence.devices.changing'), ...byToast() }
  const names = devices.map(({ Nombre }) => Nombre).join(', ')

  /** The devices go back whole, and so as the ERP has them now. */
  async function readAgain(steps: ErpSteps) {
    const now = await steps.read(callAccessDeviceList, options)
    const found = now?.filter(device => findRecord(devices, device))
    // Null as soon as one of the devices is no longer listed, instead of a shorter list that would
    // change only some of them. Undefined if the read itself failed.
    return found && found.length < devices.length ? null : found
  }

  async function change(steps: ErpSteps) {
    const now = await steps.onNow({ read: () => readAgain(steps) })
    const changed = now?.map(device => ({ ...device, ActividadProduccion }))
    // Without fresh records nothing is written, and the operation ends as not accepted.
    const accepted =
      changed && (await steps.write(() => callChangeActivityProductionDevice(changed), options))
    if (accepted) onAccepted?.()
    return accepted
  }
  return !!(await erp.operation(change, { what: `${names} · ${ActividadProduccion.Nombre}` }))
}

export function useAccessDevices() {
  const devices = ref<AccessDevice[]>([])
  const erp: ErpCall = useErpCall({ subject: () => devices.value.map(subjectOf), reload })
  const isLoading = ref(false)
  const hasFailed = ref(false)

  const changeable = computed(() => devices.value.filter(device => device.PermiteCambioActividad))
  // Starts from `changeable`, so a ticked device that permits no change is not sent.
  const selected = computed(() => changeable.value.filter(device => device.checked))
  // Reads and sets the ticks of all devices, also of those that permit no change. An empty list
  // counts as not ticked, although `every` alone would be true for it.
  const checkAllDispositives = computed({
    get: () => devices.value.length > 0 && devices.value.every(device => device.checked),
    set: checked => devices.value.forEach(device => (device.checked = checked)),
  })

  /** Keeps the ticks: another try must go to the same devices. */
  async function reload() {
    isLoading.value = true
    const loaded = await erp.read(callAccessDeviceList, { preloader: false, ...byToast() })
    isLoading.value = false
    hasFailed.value = !loaded
    // After a failed read the former list stays, with `hasFailed` set.
    if (!loaded) return
    devices.value = loaded.map(device => {
      // The details page may be open on this very record.
      const shown = findRecord(devices.value, device)
      // A known device is updated in place and keeps its tick, so other holders of the object see
      // the new values. One that was not listed before starts ticked.
      return Object.assign(shown ?? {}, device, { checked: shown?.checked ?? true })
    })
  }

  async function AssignProductionActivity(actividad: ActividadProduccion | null) {
    if (!actividad) return BkNotification.Failure(t('presence.devices.needsActivity'))
    // Held from here on, so `untick` reaches the devices that were sent, even if other ticks are
    // set while the ERP answers.
    const chosen = selected.value
    // Else they would go along with the next change.
    const untick = () => chosen.forEach(device => (device.checked = false))
    if (await sendActividad(erp, chosen, actividad, untick)) await reload()
  }

  // The first load starts at once and is not awaited; `isLoading` and `hasFailed` tell how it
  // goes.
  void reload()
  return {
    changeable,
    selected,
    checkAllDispositives,
    isLoading,
    hasFailed,
    reload,
    AssignProductionActivity,
  }
}
