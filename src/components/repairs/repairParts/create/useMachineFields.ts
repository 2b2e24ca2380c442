/*
 * Keeps the article and serial number of the machine in step and looks both up. A serial number
 * brings its article along, clearing the article clears the serial number, and another client
 * clears both. A typed serial number is first looked up without regard to the client; an unknown
 * one may be created and is then searched again, a known one is looked for among those of the
 * client.
 */
import type { Entidad } from '@tillora/common/entidad'
import { Componente } from '@tillora/common/enums'
import type { ArticuloNumeroSerie, ClienteReparacion } from '@tillora/common/reparaciones'
import { reactive, watch } from 'vue'
import { filtroOf } from '@/components/common/search/searchKind'
import { byToast, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callCreateArticleSerialNumber } from '@/js/services/masterData/serialNumbers'
import {
  callFetchArticleSerialNumberByArticleAndSerialNumber,
  callFetchArticlesWithSerialNumberRequestByComponent,
  callFetchSerialNumbersByClient,
} from '@/js/services/repairs/lookups'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { articleText, inBold } from '../partTexts'

/**
 * Gives null so that a search can tell the reason and end in one statement.
 */
function refuse(reason: string) {
  BkNotification.Failure(reason)
  return null
}

async function fetchArticles(text: string) {
  const entorno = useAppConfigStore().userEnviroment?.EntornoDeTrabajo
  // Without a working environment the search ends silently; a missing user or group in it is told.
  if (!entorno) return null
  if (!entorno.Usuario?.Id) return refuse(t('newRepair.noUser'))
  if (!entorno.GrupoEmpresarial?.Id) return refuse(t('newRepair.noGroup'))
  return callFetchArticlesWithSerialNumberRequestByComponent({
    userId: entorno.Usuario.Id,
    enterpriseGroupId: entorno.GrupoEmpresarial.Id,
    component: Componente.Produccion,
    filter: text && filtroOf(text),
  })
}

/** The article and the serial number of the machine, which fill each other. A source that gives null ends in silence. */
export function useMachineFields(
  erp: ErpCall,
  client: () => ClienteReparacion | null,
  focusSerial: () => void,
) {
  const { isActive } = usePage()
  const machine = reactive({
    article: null as Entidad | null,
    serialNumber: null as ArticuloNumeroSerie | null,
    typedSerial: '',
  })

  function selectArticle(article: Entidad | null) {
    machine.article = article
    if (!article) machine.serialNumber = null
  }

  function selectSerialNumber(serialNumber: ArticuloNumeroSerie | null) {
    machine.serialNumber = serialNumber
    // An article that is chosen already wins; the one of the serial number just fills an empty
    // field.
    machine.article ??= serialNumber?.InfoProducto ?? null
  }

  async function createSerialNumber(NumeroSerie: string, InfoProducto: Entidad) {
    const done = await erp.writeAction(() => callCreateArticleSerialNumber({ NumeroSerie, InfoProducto }), {
      what: `${t('common.serialNumber')} ${NumeroSerie}`,
      preloader: t('newRepair.serial.creating', { serial: NumeroSerie }),
      ...byToast(t('newRepair.serial.createFailed')),
    })
    if (done) BkNotification.Toast(t('newRepair.serial.created'))
  }

  async function offerToCreate(text: string) {
    // Taken once, so that the number is created for the article that the question named, even if
    // the field changes meanwhile.
    const { article } = machine
    if (!article) return refuse(t('newRepair.serial.needsArticle', { serial: text }))
    const named = { serial: inBold(text), article: inBold(articleText(article)) }
    const markup = t('newRepair.serial.question', named)
    if (await confirm({ title: t('newRepair.serial.unknown'), markup })) {
      await createSerialNumber(text, article)
      // The new number comes in by the same path as a known one, which also sets the article.
      return loadSerialNumbers(text)
    }
    machine.typedSerial = ''
    focusSerial()
    return null
  }

  async function loadSerialNumbers(text: string): Promise<ArticuloNumeroSerie[] | null> {
    const clientId = client()?.Id
    const articleId = machine.article?.Id
    if (!clientId) return null
    // Without text the numbers of the client are listed, narrowed to the article if there is one.
    if (!text) return callFetchSerialNumbersByClient({ clientId, articleId })

    const [found] = await callFetchArticleSerialNumberByArticleAndSerialNumber({
      articleId,
      serialNumber: text,
    })
    // The page, the client or the article may have changed during the request. An outdated reply
    // must neither open a question nor overwrite the article.
    const isStillAsked = isActive.value && clientId === client()?.Id && articleId === machine.article?.Id
    if (!isStillAsked) return null
    if (!found) return offerToCreate(text)

    // The second search needs the article just found; a number without one leaves the chosen
    // article in place.
    machine.article = found.InfoProducto ?? machine.article
    const search = { clientId, articleId: machine.article?.Id, serialNumber: found.NumeroSerie }
    const held = await callFetchSerialNumbersByClient(search)
    // The search may give more than was typed: with "A1" and "A12" held, typing "A1" gives just
    // the first. Without an exact match the whole result is offered.
    const exact = held.find(({ NumeroSerie }) => NumeroSerie === text)
    return exact ? [exact] : held
  }

  // Clearing the article clears the serial number too, as both were looked up for the earlier
  // client.
  watch(client, () => selectArticle(null))

  return { machine, selectArticle, selectSerialNumber, fetchArticles, loadSerialNumbers }
}
