/*
 * Binds the request helpers to the path that expedition calls share.
 */
import { ApiModule, resource } from '@/js/services/api'

export const { get, post, del } = resource(`${ApiModule.Commercialization}/Expediciones`)
