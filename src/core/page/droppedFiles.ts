/** Whether somebody drags files of their device, not a picture or a text of a page. */
export const bringsFiles = ({ dataTransfer }: DragEvent) =>
  Boolean(dataTransfer?.types.includes('Files') && !dataTransfer.types.includes('text/html'))

/** Where nothing takes a dropped file, the browser would open it in place of the page, with all that is typed there. */
export function keepPageFromFiles() {
  const refuse = (event: DragEvent) => {
    if (event.defaultPrevented || !bringsFiles(event)) return
    event.preventDefault()
    event.dataTransfer!.dropEffect = 'none'
  }
  addEventListener('dragover', refuse)
  addEventListener('drop', refuse)
}
