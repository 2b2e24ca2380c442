/*
 * Edits one crop of a field, or a new one when `cropId` is 0. Loading copies the stored row into a
 * reactive draft, and saving builds a full record from the draft, the surface and the variety
 * list. The stored row is kept aside, both to tell which values are unchanged and to hand to the
 * update.
 */
import { reactive, shallowRef } from 'vue'
import { dayOf } from '@/js/mappers/contracts/contract'
import { SyncStatus, type Crop, type Dcs, type Field } from '@/js/repositories/contracts/rows'
import { Crops } from '@/js/services/contracts/Crops'
import { Fields } from '@/js/services/contracts/Fields'
import { MasterData } from '@/js/services/contracts/MasterData'
import { byCode, byId } from '../forms/choices'
import { useEditor, useList } from '../forms/useEditor'
import { useForm } from '../forms/useForm'
import { useSurface } from '../forms/useSurface'

const draftOf = (crop?: Crop) => ({
  name: crop?.name ?? '',
  variety: crop?.variety ?? '',
  plantationDate: dayOf(crop?.plantationDate),
  campaign: crop?.campaign ?? 0,
  protocols: crop?.protocols ?? [],
  dcs: crop?.dcs ?? ({} as Dcs),
})

export function useCropEditor(fieldId: number, cropId: number) {
  const form = useForm()
  const field = shallowRef<Field>()
  // The field's surface is the crop's upper limit. It is passed as a function because the field
  // arrives later; until then there is no limit.
  const surface = useSurface(() => field.value?.surface)
  const crop = reactive(draftOf())
  const varieties = useList(async () => byCode(await MasterData.getAllVarieties()))
  const campaigns = useList(async () => byId(await MasterData.getAllCampaigns()))
  const protocols = useList(async () => byId(await MasterData.getAllProtocols()))
  let stored: Crop | undefined

  const { isLoaded, canSave, store } = useEditor(
    async () => {
      field.value = await Fields.getById(fieldId)
      stored = await Crops.getById(cropId)
      // Filling the same object keeps the form and the editor's comparison bound to it.
      Object.assign(crop, draftOf(stored))
      surface.load(stored?.surface)
      // The field must always exist, the crop only when an id was given.
      return !!field.value && (!cropId || !!stored)
    },
    () => [crop, surface.stored],
  )

  // An untouched day gives back the stored date as it was, not the shortened form the input holds.
  const newCrop = () => ({
    ...crop,
    field: fieldId,
    surface: surface.stored,
    varietyName: varieties.value.find(({ value }) => value === crop.variety)?.name ?? '',
    plantationDate:
      stored && crop.plantationDate === dayOf(stored.plantationDate)
        ? stored.plantationDate
        : crop.plantationDate,
    sync_status: SyncStatus.PendingSave,
  })

  const addNewCrop = () =>
    form.check() && store(() => (cropId ? Crops.updateById(cropId, newCrop(), stored) : Crops.add(newCrop())))

  return { field, crop, surface, varieties, campaigns, protocols, isLoaded, canSave, addNewCrop }
}
