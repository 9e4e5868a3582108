export interface FileChoice {
  /** Such as "image/*" or ".pdf,.docx". */
  accept?: string
  multiple?: boolean
  /** Opens the camera on phones. */
  capture?: 'user' | 'environment'
}

/** Opens the device's file dialog. Resolves with an empty list when somebody closes it. */
export function chooseFiles({ accept = '', multiple = false, capture }: FileChoice = {}) {
  return new Promise<File[]>((resolve) => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept, multiple, hidden: true })
    if (capture) input.setAttribute('capture', capture)
    const finish = () => {
      input.remove()
      resolve([...(input.files ?? [])])
    }
    input.addEventListener('change', finish)
    input.addEventListener('cancel', finish)
    document.body.append(input) // some browsers ignore a field that is not on the page
    input.click()
  })
}
