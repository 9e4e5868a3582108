import type { VideoFile } from '@/services/files/attachment/records'

type Connection = Navigator & { connection?: { downlink?: number } }

/** The picture height to begin with: full only on a line that the browser knows to be fast. */
export const getWantedHeight = (downlink = (navigator as Connection).connection?.downlink) =>
  (downlink ?? 0) > 5 ? 1080 : 480

/** Of the resolutions that a video has, the one nearest to a height. */
export const findNearest = (files: VideoFile[] = [], height: number): VideoFile | undefined =>
  [...files].sort((one, other) => Math.abs(one.resolution.id - height) - Math.abs(other.resolution.id - height))[0]
