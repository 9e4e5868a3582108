import { closeTop } from '../modal/closeTop'
import { go, Route } from '../router/router'
import { Top } from '../shell/top'
import { Phone } from './phone'

const feed = 'auth.posts.feed'

/** Android's own button: closes what lies on top, else goes back, else home; from there it leaves the application. */
export function pressBackButton() {
  if (closeTop()) return
  if (Top.hasBackButton()) Top.backButtonClicked()
  else if (Route.name === feed) Phone.exit()
  else go(feed)
}
