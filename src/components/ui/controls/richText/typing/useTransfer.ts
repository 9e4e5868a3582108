import { bringsFiles } from '@/core/page/droppedFiles'
import { findAddresses } from '@/presentation/html/findLinks'
import type { useInsertions } from './useInsertions'

interface Receiver {
  insertions: ReturnType<typeof useInsertions>
  hasImages: () => boolean
  onFiles: (files: File[], areDropped: boolean) => void
  onAddress: (address: string) => void
}

/**
 * What is pasted and dropped, before the editor sees it. Files and addresses concern the screen;
 * pictures belong to a text whose toolbar offers them.
 */
export function useTransfer({ insertions, hasImages, onFiles, onAddress }: Receiver) {
  function take(event: Event, data: DataTransfer | null) {
    const text = data?.getData('text/plain') ?? ''
    const files = [...(data?.files ?? [])]
    // Copied cells and paragraphs bring a picture of themselves along.
    if (files.length && !text.trim()) {
      event.preventDefault()
      event.stopPropagation()
      const isPart = ({ type }: File) => type.startsWith('image/') && hasImages()
      insertions.insertPictures(files.filter(isPart))
      const others = files.filter((file) => !isPart(file))
      if (others.length) onFiles(others, event.type === 'drop')
    }
    const address = findAddresses(text).at(-1)
    if (address) onAddress(address)
  }

  return {
    onPaste: (event: ClipboardEvent) => take(event, event.clipboardData),
    onDragOver: (event: DragEvent) => bringsFiles(event) && event.preventDefault(),
    /** A dropped link is written where the caret is. */
    onDrop(event: DragEvent) {
      take(event, event.dataTransfer)
      const address = event.dataTransfer?.getData('text/uri-list')
      if (!address || event.defaultPrevented) return
      event.preventDefault()
      event.stopPropagation()
      insertions.insertText(address)
    },
  }
}
