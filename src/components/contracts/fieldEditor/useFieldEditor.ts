/*
 * Edits a field of a farmer, or a new one when `fieldId` is 0. Loading runs in a fixed order,
 * because the stored row overrides defaults and decides whether the farmer may be changed. Saving
 * goes through the form's rules, then a look-up of the code among the other fields, then the
 * write. An outline drawn on the map comes in separately and can offer its own surface.
 */
import type { Outline } from '@tillora/common/contracts/entities'
import { useParamRef } from '@tillora/params'
import type { FeatureCollection } from 'geojson'
import { computed, reactive, ref, shallowRef } from 'vue'
import { BkNotification, escapeMarkup } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { hasErpId, SyncStatus, type Dcs, type Field } from '@/js/repositories/contracts/rows'
import { Farmers } from '@/js/services/contracts/Farmers'
import { Fields } from '@/js/services/contracts/Fields'
import { MasterData } from '@/js/services/contracts/MasterData'
import { logError } from '@/js/utils/log'
import { byId, type Choice } from '../forms/choices'
import { readList, useEditor, useList } from '../forms/useEditor'
import { useForm } from '../forms/useForm'
import { useSurface } from '../forms/useSurface'
import { outlineOf } from '../map/outline'

export function useFieldEditor(farmerId: number, fieldId: number) {
  const form = useForm()
  const surface = useSurface()
  const field = reactive({ farmer: 0, code: '', name: '', ownershipType: 0, Zone: 0, dcs: {} as Dcs })
  const geoJSON = shallowRef<Outline>({})
  const stored = shallowRef<Field>()
  const isFarmerFixed = ref(false)
  const takenCode = ref<string>()
  const farmers = shallowRef<Choice<number>[]>([])
  const ownershipTypes = shallowRef<Choice<number>[]>([])
  // Value 0 is what the draft holds when no zone is set, so the blank entry shows then, but it
  // cannot be picked.
  const zones = useList(async () => [
    { value: 0, name: '', disabled: true },
    ...byId(await MasterData.getAllZones()),
  ])
  const prefix = useParamRef('PrefijoCodigoFinca')

  async function loadField() {
    // `stored` is set even when nothing is found; the loader below reads it to tell that the field
    // is gone.
    const row = (stored.value = await Fields.getById(fieldId))
    if (!row) return
    const { code, name, ownershipType, Zone, dcs } = row
    Object.assign(field, { code, name, ownershipType, Zone: Zone ?? 0, dcs: dcs ?? {} })
    surface.load(row.surface)
    geoJSON.value = row.geoJSON ?? {}
  }

  async function loadFarmers() {
    const farmer = await Farmers.getById(farmerId)
    // The ERP refuses a new field when it has deleted him.
    const { sync_error_msg, unanswered } = stored.value ?? {}
    // All three must hold: an error message, an answer received, and no ERP id yet. A new field
    // has no message, so `hasErpId` is not reached without a row.
    const isRefused = !!sync_error_msg && !unanswered && !hasErpId(stored.value!)
    const isFixed = !!farmer && !isRefused
    // A fixed farmer is the only choice; otherwise the whole list is offered, also when he is not
    // found.
    farmers.value = byId(isFixed ? [farmer] : await readList(Farmers.getAll))
    field.farmer = farmer?.id ?? 0
    isFarmerFixed.value = isFixed
  }

  const { isLoaded, canSave, store } = useEditor(
    async () => {
      ownershipTypes.value = byId(await readList(MasterData.getAllOwnershipTypes))
      // The first type is only a default and must be set before `loadField`, which overwrites it
      // with the stored one.
      field.ownershipType = ownershipTypes.value[0]?.value ?? 0
      if (fieldId) await loadField()
      // Has to follow `loadField`, since it judges the refusal by `stored`.
      await loadFarmers()
      return !fieldId || !!stored.value
    },
    () => [field, surface.stored, geoJSON.value],
  )

  /** The ERP's own codes need not keep to the form's pattern. */
  function codeError(code: string) {
    if (code === stored.value?.code) return
    if (code === takenCode.value) return t('contracts.field.codeExists')
    // One to ten unaccented letters, digits or spaces: "AB 12" passes, "AB-12" does not.
    return !/^[A-Za-z 0-9]{1,10}$/.test(code) && t('contracts.field.badCode')
  }

  async function validateUniqueCode(code: string) {
    if (!code || code === stored.value?.code) return true
    // A look-up that fails is logged and does not block the save.
    if (!(await Fields.getByCode(code, fieldId).catch(logError))) return true
    // Remembered so that `codeError` marks this code from now on without another look-up.
    takenCode.value = code
    BkNotification.Alert(t('contracts.field.codeIsTaken', { code }), t('contracts.field.codeNotUnique'))
    return false
  }

  function write() {
    // The code and farmer are taken out so that an update carries them only if they differ from
    // the stored row.
    const { code, farmer, ...rest } = field
    const record = {
      ...rest,
      surface: surface.stored,
      geoJSON: geoJSON.value,
      sync_status: SyncStatus.PendingSave,
    }
    if (!stored.value) return Fields.add({ ...record, code, farmer })
    // Only what has changed of the two: a synchronisation meanwhile may have brought the code.
    const changes = {
      ...record,
      ...(code !== stored.value.code && { code }),
      ...(farmer !== stored.value.farmer && { farmer, farmers: [farmer] }),
    }
    return Fields.updateById(fieldId, changes, stored.value)
  }

  async function addNewField() {
    // `store` checks this too, but only after the alerts and the look-up would have run.
    if (!canSave.value) return
    if (!form.check())
      BkNotification.Alert(
        field.ownershipType ? '' : t('contracts.field.needsOwnership'),
        t('contracts.form.missingFields'),
      )
    else if (await validateUniqueCode(field.code)) await store(write)
  }

  async function geometrySaved(collection: FeatureCollection) {
    const parcel = outlineOf(collection)
    if (!parcel) return BkNotification.Failure(t('contracts.field.parcelHasNoShape'))
    // The outline is taken before the question, so declining the surface still keeps the new
    // shape.
    geoJSON.value = parcel.outline
    if (!parcel.surface || parcel.surface === surface.stored) return
    const text = surface.textOf(parcel.surface)
    const markup = `${t('contracts.field.takeSurface')} <b>${escapeMarkup(`${text} ${surface.unit}`)}</b>`
    // Setting the text is enough, as `stored` is computed from it.
    if (await confirm({ markup })) surface.text = text
  }

  return {
    field,
    surface,
    geoJSON,
    farmers,
    ownershipTypes,
    zones,
    isFarmerFixed,
    isNumberedByErp: computed(() => prefix.value != null),
    isLoaded,
    canSave,
    codeError,
    addNewField,
    geometrySaved,
  }
}
