import { Config } from '@/core/config/config'
import type { ProgramFile, PublicClient } from '@/services/sponsorship/records'

/** Files of a programme, open to whoever knows the address of the recommendation. */
export const getFileAddress = ({ id }: PublicClient, file?: ProgramFile | '' | null) =>
  file
    ? `${Config.staticUrl}sponsorship/public/client/${encodeURIComponent(id)}/attachment/${encodeURIComponent(file.hard_name.split('.')[0])}`
    : undefined

/** The background of the page. */
export function getBackground(client: PublicClient) {
  const { background_color, background_image } = client.sponsorship_client_program?.template ?? {}
  const picture = getFileAddress(client, background_image)
  return { backgroundColor: background_color, backgroundImage: picture && `url("${picture}")` }
}
