// Draws the first texts of the page on which a recommended person accepts, before the client is there. `start.ts`
// has asked for them, and loads this script.
import styles from '@/landing/landing.css?inline'
import { read } from '@/presentation/html/read'
import { clientStatus, type PublicClient } from '@/services/sponsorship/records'
import { fillText } from '@/services/sponsorship/tags'
import { copyPlain, create, findAnswer, handOver } from './drawing'

const { files } = document.currentScript!.dataset
const answer = findAnswer('/sponsorship/public/client/')

function draw(element: HTMLElement, client: PublicClient) {
  const look = client.sponsorship_client_program?.template
  if (!look || client.error || Number(client.status) !== clientStatus.open) return
  const write = (tag: string, className: string, filled?: string) =>
    create(tag, className, ...copyPlain(read(fillText(filled, client)).content, files!))
  const head = create(
    'header',
    'landing-part landing-head',
    write('h1', '', look.header_landing),
    write('div', 'landing-subtitle', look.header_sub_title_landing),
    write('div', '', look.paragraph),
  )
  Object.assign(head.style, { backgroundColor: look.background_color, color: look.header_color })
  const page = create('main', 'landing', create('div', 'landing-sheet', head, create('div', 'landing-rest')))
  page.style.backgroundColor = look.background_color ?? ''
  element.replaceChildren(page, create('style', '', styles, ownStyles))
  element.classList.add('has-landing')
  element.removeAttribute('aria-hidden')
}

const ownStyles = `
.first-frame.has-landing { overflow-y: auto; padding: 0; background: var(--ground); pointer-events: auto }
.first-frame .landing > .landing-sheet { height: auto; padding: 0; background: var(--surface) }
.first-frame .landing-rest { height: 100vh }`

async function start() {
  const given = await answer
  const element = document.querySelector<HTMLElement>('.first-frame')
  if (!given?.isOk || !element?.clientHeight) return // refused, or the client was quicker
  draw(element, JSON.parse(given.text))
  handOver(element, '.landing')
}
start().catch(() => {}) // the client does all of it again
