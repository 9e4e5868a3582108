const settlesWhen = (isSeen: boolean) => (element: Element) =>
  new Promise<void>((resolve) => {
    const observer = new IntersectionObserver((entries) => {
      if (!entries.some(({ isIntersecting }) => isIntersecting === isSeen)) return
      observer.disconnect()
      resolve()
    })
    observer.observe(element)
  })

/** Settles once somebody sees a part of the element. */
export const comesIntoView = settlesWhen(true)
/** Settles once nobody sees any of it. */
export const leavesView = settlesWhen(false)
