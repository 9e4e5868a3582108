import { tell } from '@/core/alert/questions'
import { wait } from '@/core/later'
import { upload } from '@/core/sending/upload'
import { act } from '@/services/actions'
import { encodeCanvas } from '@/presentation/images/images'
import type { UploadedFile } from '@/services/files/uploads/records'

/** A video on its way to a record, or one that a record has already. */
interface Video extends Pick<UploadedFile, 'hard_name' | 'type' | 'show'> {
  id?: number
  poster?: string | null
}

const toPosterName = (video: Video, extension: string) => `${video.hard_name!.split('.')[0]}-poster.${extension}`

/** A circle with a triangle in the middle, where players put theirs. */
function drawPlaySign(surface: CanvasRenderingContext2D) {
  const { width, height } = surface.canvas
  const radius = Math.min(width, height) * 0.15
  surface.translate(width / 2, height / 2)
  surface.fillStyle = 'rgb(0 0 0 / 60%)'
  surface.fill(new Path2D(`M${radius},0A${radius},${radius} 0 1 1 ${-radius},0A${radius},${radius} 0 1 1 ${radius},0`))
  surface.fillStyle = 'white'
  const [left, top] = [-0.3 * radius, -0.45 * radius]
  surface.fill(new Path2D(`M${left},${top}L${0.5 * radius},0L${left},${-top}Z`))
}

/** The stored video's picture becomes this one. */
async function uploadPictureVideo(video: Video, poster: File) {
  const form = new FormData()
  form.append('file', poster)
  form.append('attachmentId', String(video.id ?? null))
  form.append('poster', 'true')
  const data = await upload<{ hard_name: string }>('/attachments', form)
  tell('QV_CREATE_CAMPAIGN_POSTER_CONFIRM_CREATION', 1500)
  Object.assign(video, { poster: data.hard_name, show: false })
}

/** The moment that the player shows. */
export function takePicture(player: HTMLVideoElement) {
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width: player.videoWidth, height: player.videoHeight })
  const surface = canvas.getContext('2d')!
  surface.drawImage(player, 0, 0)
  drawPlaySign(surface)
  return encodeCanvas(canvas)
}

export async function addPoster(video: Video, taken: ReturnType<typeof takePicture>) {
  const picture = await taken
  await uploadPictureVideo(video, new File([picture], toPosterName(video, 'jpeg'), { type: picture.type }))
}

export const editPictureVideo = (image: File, video: Video) =>
  uploadPictureVideo(video, new File([image], toPosterName(video, image.type.split('/')[1]), { type: image.type }))

const longestLoad = 5000

/** The player stands at the first moment, or halfway. */
async function loadMoment(src: string, isHalfway: boolean) {
  const player = document.createElement('video')
  // Without `crossOrigin`, browsers refuse to copy a picture out of a video from another server.
  Object.assign(player, { muted: true, playsInline: true, preload: 'auto', crossOrigin: 'use-credentials', src })
  const event = (name: string) => new Promise((resolve) => player.addEventListener(name, resolve, { once: true }))
  await Promise.race([event('loadeddata'), event('error'), wait(longestLoad)])
  const moment = isHalfway ? Math.floor(Math.floor(player.duration) / 2) : 0
  if (moment && Number.isFinite(moment)) {
    player.currentTime = moment
    await Promise.race([event('seeked'), event('error'), wait(longestLoad)])
  }
  return player.videoWidth ? player : null
}

/** Gives a video without a poster one of its moments. A video that the browser can't show goes on without one. */
export async function addMissingPoster(video: Video, address: string, isHalfway = false) {
  if (!video.type.includes('video') || video.poster) return
  const draw = async () => {
    const player = await loadMoment(address, isHalfway)
    if (player) await addPoster(video, takePicture(player))
  }
  await act(video, 'poster', { send: () => draw().catch(() => {}), failed: null, isAside: true })
}
