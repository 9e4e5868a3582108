import { closeBeforeBack } from '@/core/modal/closeTop'
import { go, Route } from '@/core/router/router'
import { Top } from '@/core/shell/top'
import { Phone } from './phone'

const feed = 'auth.posts.feed'

/** Android's own button: closes what lies on top, else goes back, else home; from there it leaves the application. */
export function pressBackButton() {
  if (closeBeforeBack()) return
  if (Top.hasBackButton()) Top.backButtonClicked()
  else if (Route.name === feed) Phone.exit()
  else go(feed)
}
