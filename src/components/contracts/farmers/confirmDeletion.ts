import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { tryWrite } from '../forms/useEditor'

/** Whether the record has been deleted. */
export const confirmDeletion = async (text: string, remove: () => Promise<void>) =>
  (await confirm({ title: t('common.delete'), text, danger: true })) && tryWrite(remove)
