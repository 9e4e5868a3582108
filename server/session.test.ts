/*
 * Checks with requests to a started server how people get in, stay in and are kept out: sessions,
 * tokens that work once, mailed links, locked names, registration and what a person may change
 * about himself. Most tests share one server, and each visitor holds a cookie of its own, so a new
 * visitor stands for another browser. Accounts, settings and the time carry over from test to test
 * there, so a test that locks a name or moves the clock affects the ones after it. The two tests
 * that switch a flag start a server of their own and close it.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { encodeText } from '../src/core/encoders'
import { demoPassword, disabledAccount, expiredAccount } from './demo/people'
import { hour } from './dates'
import { Helpdesk } from './records/helpdesk'
import type { Employee } from './records/staff'
import { startServer } from './testing'

/**
 * The shared server reads this through its clock at each call, so a change counts from the next
 * request on. Tests move it forwards and leave it there, except for the jump of 31 days, which is
 * taken back.
 */
let time = Date.now()
let started: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => {
  started = await startServer({ clock: () => time })
})
afterAll(() => started.server.close())

/**
 * Takes what follows the last "=" or "/": both "/page?token=abc" and "/page/abc" give "abc". The
 * token has to be the last thing in the address, as a parameter behind it would be returned in its
 * place.
 */
const tokenOf = (address: string) => address.split(/[=/]/).at(-1)!

describe('a session', () => {
  it('begins with the right password and ends at sign-out', async () => {
    const visitor = await started.visitor()
    // 418 is the answer for a visitor without any session. It differs from the 401 below, which a
    // cookie gets whose session is over.
    expect((await visitor.post('/users/login/history', { is_mobile: false })).status).toBe(418)
    expect(await visitor.signIn('employee@demo.test', 'wrong')).toMatchObject({
      status: 401,
      body: { message: 'Bad credentials' },
    })

    // The capitals are on purpose: an address has to be found however it is written. Without a
    // second argument, signIn sends the password of the demo accounts.
    await visitor.signIn('Employee@Demo.test')
    expect((await visitor.post('/users/login/history', {})).status).toBe(200)
    const { body } = await visitor.get('/user/information')
    expect(body).toMatchObject({ email: 'employee@demo.test', roles: ['ROLE_INTERNAL'] })
    // Searches the whole answer as text, so that a hash in a nested field, or under a new name, is
    // noticed too.
    expect(JSON.stringify(body)).not.toMatch(/hash|password/)

    const { cookie } = visitor
    await visitor.post('/user/logout')
    // Signing out must end the session on the server and not merely in the browser, so the old
    // cookie is put back and has to be refused.
    visitor.cookie = cookie
    expect((await visitor.get('/user/information')).status).toBe(401)
    expect((await visitor.post('/users/login/history', {})).status).toBe(401)
    expect((await visitor.post('/token/refresh', { refresh_token: null })).status).toBe(401)
    // After the refused refresh the same request gives 418 again, as for a visitor who never
    // signed in. The client can thus start afresh and is not stuck with a dead cookie.
    expect((await visitor.post('/users/login/history', {})).status).toBe(418)
  })

  it('is refused to a disabled account, and to an expired password until it is changed', async () => {
    const visitor = await started.visitor()
    expect((await visitor.signIn(disabledAccount)).body.message).toBe('Account is disabled.')
    // The password is right here, hence 403 with a reason instead of the 401 for bad credentials.
    expect(await visitor.signIn(expiredAccount)).toMatchObject({
      status: 403,
      body: { message: 'NEED_TO_CHANGE_PASSWORD' },
    })
    // Nobody is signed in at this point: the address and the old password have to prove who is
    // asking. The wrong one changes nothing, since the demo password still works in the call after
    // it.
    const change = { email: expiredAccount, password_new: 'un-autre-mot', password_check: 'un-autre-mot' }
    expect((await visitor.post('/users/change/password', { ...change, password: 'wrong' })).status).toBe(403)
    expect((await visitor.post('/users/change/password', { ...change, password: demoPassword })).status).toBe(200)
    expect((await visitor.signIn(expiredAccount, 'un-autre-mot')).status).toBe(200)
  })

  it('leaves no key to files in what people write', async () => {
    const reader = await started.visitor('employee@demo.test')
    const file = `${started.server.url}/api/download/attachments/1/internal.json`
    // An address copied from the browser may carry its owner's token, and a saved link would hand
    // that to whoever reads it. `token` is cut out, while `isFull` has to stay.
    const { body } = await reader.post('/links', { url: `${file}?isFull=true&token=abc` })
    expect(body.url).toBe(`${file}?isFull=true`)
  })

  it('is renewed once by a refresh token', async () => {
    const { refresh_token } = (await (await started.visitor()).signIn('employee@demo.test')).body
    // This visitor has no cookie, so the refresh token alone opens the session. The visitor in the
    // last line comes with the same token and gets 401, because the first use has spent it.
    const visitor = await started.visitor()
    expect((await visitor.post('/token/refresh', { refresh_token })).status).toBe(200)
    expect((await visitor.get('/user/information')).status).toBe(200)
    expect((await (await started.visitor()).post('/token/refresh', { refresh_token })).status).toBe(401)
  })

  it('takes its tokens along when it ends', async () => {
    const visitor = await started.visitor()
    const { refresh_token } = (await visitor.signIn('employee@demo.test')).body
    const { token } = (await visitor.get('/user/token')).body
    // A new visitor each time, so that nothing but the token in the address can open the door. 404
    // means that the token was accepted and there is no such file; 401 means that the token itself
    // was refused.
    const download = async () =>
      (await (await started.visitor()).get(`/download/tmp/attachments?token=${token}`)).status
    expect(await download()).toBe(404)
    await visitor.post('/user/logout')
    expect([await download(), (await visitor.post('/token/refresh', { refresh_token })).status]).toEqual([401, 401])
  })

  it('is refused after five wrong passwords, also to the right one, until a pause is over', async () => {
    const visitor = await started.visitor()
    // A name without an account is locked just like a real one, so the answers do not tell who has
    // an account. Attempts count by name: the same visitor gets 401 again for the second name
    // although the first is already locked.
    for (const name of ['manager@demo.test', 'nobody@demo.test']) {
      for (let attempt = 1; attempt <= 5; attempt++) expect((await visitor.signIn(name, 'wrong')).status).toBe(401)
      expect(await visitor.signIn(name)).toMatchObject({ status: 403, body: { error: 'REFUSED_ATTEMPTS' } })
    }
    time += hour
    expect((await visitor.signIn('manager@demo.test')).status).toBe(200)
  })

  // Each row sends twelve requests at once. With a wrong password, five give 401 and the other
  // seven 403. Were an attempt counted only after its password had been compared, all twelve could
  // slip through while the count still stood at zero. Right passwords must not use up the five.
  it.each([
    ['as often as somebody knows the password', demoPassword, Array(12).fill(200)],
    ['only five times for wrong ones', 'wrong', [...Array(5).fill(401), ...Array(7).fill(403)]],
  ])('is tried at the same moment %s', async (_, password, expected) => {
    const visitors = await Promise.all(expected.map(() => started.visitor()))
    const answers = await Promise.all(visitors.map((one) => one.signIn('external@demo.test', password)))
    // Answers may come in any order, so they are sorted before comparing. Sorting as text is fine
    // for codes of three digits.
    expect(answers.map(({ status }) => status).sort()).toEqual(expected)
    // Ends the pause for this account, with which later tests sign in.
    time += hour
  })

  it('reads plain and wrapped bodies, and refuses the unreadable', async () => {
    const visitor = await started.visitor()
    const credentials = { _username: 'employee@demo.test', _password: demoPassword }
    const wrapped = { obfuscated_data: encodeText(JSON.stringify(credentials)) }
    expect((await visitor.post('/login_check', wrapped)).status).toBe(200)
    // The first body is JSON cut short; the others are valid JSON around a value that yields no
    // credentials. Both kinds are the sender's mistake, so 400 and not a server error. The second
    // argument of expect names the body that failed.
    for (const body of ['{"_username":', '{"obfuscated_data":"%%%"}', '{"obfuscated_data":"AAAA"}']) {
      expect((await visitor.post('/login_check', body)).status, body).toBe(400)
    }
  })
})

it('pages of the client sign people out, also behind a proxy, and pages of others don’t', async () => {
  const { url } = started.server
  // A browser sends the cookie along even when another page makes the request, so the headers have
  // to tell where it came from. "same-site" is not enough, because another port of the same host
  // counts as the same site. In the last row the origin differs from the server's own address, as
  // behind a proxy, and the browser's "same-origin" decides.
  const pages: [Record<string, string>, number][] = [
    [{ origin: 'http://localhost:9' }, 403],
    [{ origin: 'http://localhost:9', 'sec-fetch-site': 'same-site' }, 403],
    [{ origin: 'null' }, 403], // a frame that is fenced in
    [{ origin: url }, 200],
    [{ origin: 'https://intra.example', 'sec-fetch-site': 'same-origin' }, 200],
  ]
  for (const [headers, status] of pages) {
    const visitor = await started.visitor('external@demo.test')
    const { cookie } = visitor
    const answer = await visitor.request('POST', '/api/user/logout', undefined, headers)
    expect(answer.status, JSON.stringify(headers)).toBe(status)
    // Looks at the effect and not just at the answer: after a 403 the session must still work,
    // after a 200 it must be gone. The cookie noted before is sent again, whatever the answer did
    // to the visitor's own.
    expect((await visitor.get('/user/information', { cookie })).status).toBe(status === 200 ? 401 : 200)
  }
})

describe('assistance', () => {
  // Acting as somebody else is for administrators: a manager is refused as well. An unknown name
  // gives 403 too, the same as a lack of rights.
  it.each([
    ['admin@demo.test', 'employee@demo.test', 200],
    ['employee@demo.test', 'admin@demo.test', 403],
    ['manager@demo.test', 'employee@demo.test', 403],
    ['admin@demo.test', 'nobody@demo.test', 403],
  ])('%s as %s gives %i', async (sender, assisted, status) => {
    const visitor = await started.visitor(sender)
    const answer = await visitor.get('/user/information', { 'x-switch-user': assisted })
    expect(answer.status).toBe(status)
    if (status === 200) expect(answer.body.email).toBe(assisted)
  })
})

describe('links and passwords', () => {
  it('the identity page answers with a token that signs in once', async () => {
    const visitor = await started.visitor()
    // The state holds an encoded "&" and has to come back still encoded. Decoded, "a&b" would be
    // read as the state "a" and a second parameter "b". The token stands behind "#", a part of the
    // address that browsers do not send to servers.
    const { headers } = await visitor.request('GET', '/identity/confirm?email=employee@demo.test&state=a%26b')
    const [, state, access_token] = headers.get('location')!.match(/^\/redirect\?state=(.+)#access_token=(.+)$/)!
    expect(state).toBe('a%26b')
    expect((await visitor.post('/login/sso/token', { access_token })).status).toBe(200)
    expect((await visitor.get('/user/information')).body.email).toBe('employee@demo.test')
    expect((await visitor.post('/login/sso/token', { access_token })).status).toBe(401)
  })

  it.each([
    ['goes on', 200],
    ['has signed out', 401],
  ])('the key for the phone signs its owner in there while they %s', async (_name, status) => {
    const { sessions, people } = started.server
    const access_token = sessions.createToken('identity', people.byName('employee@demo.test')!)
    const visitor = await started.visitor()
    // The token in this answer opens the account in another browser, but hangs on the session that
    // was just begun. In the second row that session is ended first, and the token has to fall
    // with it.
    const { token } = (await visitor.post('/login/sso/token', { access_token })).body
    if (status === 401) await visitor.post('/user/logout')
    expect((await (await started.visitor()).get(`/user/information?token=${token}`)).status).toBe(status)
  })

  it('a mailed connection link signs in once, then lets a new password be set without the old one', async () => {
    const email = 'hugo.salaun@orival.test'
    const visitor = await started.visitor()
    await visitor.post('/magic/connection/mail', { username: email })
    const link = started.mailedLink(email, 'Me connecter')
    // Opening the link merely redirects to the client with the same token and does not spend it.
    // The first request below that carries the token does, and gives the visitor a session.
    const { headers } = await visitor.request('GET', link)
    expect(headers.get('location')).toBe(`/magic?user_token=${tokenOf(link)}`)

    const information = `/user/information?token=${tokenOf(link)}`
    expect((await visitor.get(information)).body.email).toBe(email)
    // Another browser with the same address comes too late: the token is spent, while the first
    // visitor goes on with his cookie.
    expect((await (await started.visitor()).get(information)).status).toBe(401)

    const chosen = { new_password: 'Encore-un-2', new_password_confirmation: 'Encore-un-2' }
    // Somebody who came by a mailed link may have forgotten his old password, so it is not asked
    // for. This holds for one change: the same request again gets 400, because the old password is
    // required from then on.
    expect((await visitor.put('/users/change/profile/password', chosen)).status).toBe(200)
    const again = await visitor.put('/users/change/profile/password', chosen)
    expect(again).toMatchObject({ status: 400, body: { error: 'OLD_PASSWORD_IS_NOT_SAME_AS_ACTUAL' } })
    expect((await visitor.signIn(email, 'Encore-un-2')).status).toBe(200)
  })

  // Ways in which a browser shows that no person opened the address: as a picture, in a frame, or
  // fetched by a script of another page. The third row has no sec-fetch header, so the Accept
  // header must be enough.
  it.each<Record<string, string>>([
    { 'sec-fetch-dest': 'image' },
    { 'sec-fetch-dest': 'iframe' },
    { accept: 'image/webp,*/*' },
    { 'sec-fetch-dest': 'empty', 'sec-fetch-site': 'same-site' },
  ])('a picture or frame in a comment, or another page, signs nobody in as its author: %o', async (headers) => {
    const { sessions, people } = started.server
    // The token belongs to the author of the comment. If it were honoured, the reader's browser
    // would change to the author's account, and what the reader did next would happen there. So
    // the reader must still be himself afterwards.
    const token = sessions.createToken('connection', people.byName('external@demo.test')!)
    const reader = await started.visitor('employee@demo.test')
    expect((await reader.get(`/user/information?token=${token}`, headers)).status).toBe(403)
    expect((await reader.get('/user/information')).body.email).toBe('employee@demo.test')
  })

  it('a reset link survives a weak password, works once and expires', async () => {
    const email = 'david.klein@orival.test'
    const visitor = await started.visitor()
    const reset = (token: string, password: string) =>
      visitor.post('/users/reset/password', { token, new_password: password, new_password_confirmation: password })

    await visitor.post('/magic/connection/mail', { username: email })
    const token = tokenOf(started.mailedLink(email, 'Choisir un nouveau mot de passe'))
    // The password is judged before the token is spent; otherwise a refused choice would cost the
    // person the link. The same token therefore still works in the next step.
    expect((await reset(token, 'court')).body.error).toBe('PASSWORD_NOT_ENOUGH_STRONG')
    // Two requests at the same moment must not both find the token unused: one gets 200, the other
    // 400.
    const twice = await Promise.all([reset(token, 'assez-long'), reset(token, 'assez-long')])
    expect(twice.map(({ status }) => status).sort()).toEqual([200, 400])
    expect((await reset(token, 'assez-long')).status).toBe(400)
    expect((await visitor.signIn(email, 'assez-long')).status).toBe(200)

    await visitor.post('/magic/connection/mail', { username: email })
    const late = tokenOf(started.mailedLink(email, 'Choisir un nouveau mot de passe'))
    // The link was not used, so age alone makes it fail: two hours are longer than it lasts.
    time += 2 * hour
    expect((await reset(late, 'assez-long')).status).toBe(400)
  })

  it('refuses passwords that somebody has had lately, and asks for another one in time', async () => {
    const { sessions, settings, people } = started.server
    const person = people.add({ email: 'neuf@example.test', first_name: 'Ana', last_name: 'Neuf' })
    // A limit of 2 covers the current password and the one before it. After the three passwords
    // set below, "dernier-mot" and "second-mot" are barred, while "premier-mot" lies far enough
    // back to be taken again.
    settings.setText('PASSWORD_LIMIT', 2)
    settings.setText('PASSWORD_DELAY', 30)
    for (const password of ['premier-mot', 'second-mot', 'dernier-mot']) await sessions.setPassword(person, password)
    const visitor = await started.visitor()
    const change = (password_new: string) =>
      visitor.post('/users/change/password', {
        email: person.email,
        password: 'dernier-mot',
        password_new,
        password_check: password_new,
      })
    expect((await change('second-mot')).body.error).toBe('NEW_PASSWORD_HAS_BEEN_ALREADY_USED')
    expect((await change('premier-mot')).status).toBe(200)
    expect((await visitor.signIn(person.email, 'premier-mot')).status).toBe(200)
    // One day more than the delay of 30 days, counted from the change just made. The password is
    // still right, yet a new one is asked for.
    time += 31 * 24 * hour
    expect((await visitor.signIn(person.email, 'premier-mot')).body.message).toBe('NEED_TO_CHANGE_PASSWORD')
    // The two settings stay in force on the shared server, so the time has to go back: accounts
    // that sign in later could otherwise be asked for a new password too.
    time -= 31 * 24 * hour
  })

  it('registers an employee, who confirms his address before he can sign in', async () => {
    const visitor = await started.visitor()
    // Written without capital and accent on purpose. The check has to find "Élodie" all the same,
    // and answers with the name as the staff list has it.
    const identity = { registration_type: 'matricule', first_name: 'elodie', last_name: 'Charpentier' }
    const employee = { ...identity, registration_number: '48240' }
    expect((await visitor.post('/checks/employees', { user: { ...identity, registration_number: '1' } })).status).toBe(
      404,
    )
    expect((await visitor.post('/checks/employees', { user: employee })).body.first_name).toBe('Élodie')

    const email = 'elodie@example.test'
    const form = { ...employee, email, password: 'fleurs-2026', password_check: 'fleurs-2026' }
    // Registration must compare the number with the staff list itself and not rely on the check
    // before it, which a client could leave out.
    const stranger = { ...form, registration_number: '1' }
    expect((await visitor.post('/users/registration', { user: stranger })).status).toBe(404)
    expect((await visitor.post('/users/registration', { user: form })).status).toBe(200)
    expect((await visitor.post('/users/registration', { user: form })).status).toBe(409)
    expect((await visitor.signIn(email, form.password)).body.message).toBe('Account is disabled.')

    const token = tokenOf(started.mailedLink(email, 'Confirmer mon adresse'))
    expect((await visitor.put('/validate/employee', { token })).status).toBe(200)
    // A second confirmation gets 409 with its own error code, so the client can tell "already
    // done" from a token that is not valid.
    expect(await visitor.put('/validate/employee', { token })).toMatchObject({
      status: 409,
      body: { error: 'UI_ALREADY_VALIDATED' },
    })
    expect((await visitor.signIn(email, form.password)).status).toBe(200)
    const { badges, people } = started.server
    expect(badges.positionOf(people.byName(email)!)).toMatchObject({ main: { total: 20 } }) // for the activation
    // Works on the records of the running server, so the changes below show in the visitor's next
    // answers. The demo data must hold at least two articles for the home screen.
    const { articles } = new Helpdesk(started.server)
    const [first, second] = articles.filter(({ is_homescreen }) => is_homescreen)
    articles.update(first.id, { visibility: 'mobile' })
    // Whoever saved it named no place, and nobody noted when.
    articles.update(second.id, { visibility: undefined, created_at: undefined, isFirstConnectionHomescreen: true })
    // Whoever closes them without accepting is asked at the next start.
    for (const [is_mobile, count] of [
      [false, 1],
      [true, 2],
    ]) {
      await visitor.post('/users/login/history', { is_mobile })
      // On a computer the article for mobiles is left out, which leaves one; on a phone both
      // appear. The one without a visibility counts for both. Number() is for the compiler, which
      // sees each row as a mix of booleans and numbers.
      expect((await visitor.get('/homescreen/user')).body).toHaveLength(Number(count))
      time += hour
    }
    await visitor.post('/homescreen/user/agree')
    expect((await visitor.get('/homescreen/user')).body).toEqual([])
  })
})

it('lets nobody in as a colleague who only knows their name or address', async () => {
  const { server, visitor } = await startServer()
  // Without confirmation by mail, nothing but the checks on the staff list stands between a
  // stranger and a colleague's account.
  server.settings.setFlag('NEED_EMAIL_VALIDATION', false)
  const stranger = await visitor()
  const named = { registration_type: 'matricule', first_name: 'Élodie', last_name: 'Charpentier' }
  const guess = async (registration_number: string) =>
    (await stranger.post('/checks/employees', { user: { ...named, registration_number } })).status
  // Seven guesses at once, with the right number last: five are answered with 404, the other two
  // with 403. No 200 is among them, so the right number is of no use once the attempts are used
  // up.
  const answers = await Promise.all(['1', '2', '3', '4', '5', '6', '48240'].map(guess))
  expect(answers.sort()).toEqual([403, 403, 404, 404, 404, 404, 404])

  const password = 'fleurs-2026'
  // Picks somebody on the staff list who has an address but no account yet, the case in which a
  // stranger could come first.
  const { email } = server.store.collection<Employee>('employees').find((one) => !one.user_id && Boolean(one.email))!
  const user = { registration_type: 'email_only', email, password, password_check: password }
  expect((await stranger.post('/users/registration', { user })).status).toBe(200)
  // The registration was answered with 200, but the chosen password opens nothing. The 401 is the
  // same as for any bad credentials.
  expect((await stranger.signIn(email, password)).status).toBe(401)
  await server.close()
})

it('lets a person change himself, but not his rights nor anybody else', async () => {
  const visitor = await started.visitor('employee@demo.test')
  const { body: user } = await visitor.get('/user/information')
  const rights = { roles: ['ROLE_ADMIN'], hasAccessReviews: true, enabled: false, last_name: 'Mercier' }
  // The spread puts `rights` last, so its values replace those the server gave. The request
  // succeeds all the same: fields that a person may not set are dropped without an error, and
  // `lang` is taken.
  const user_modify = { ...user, lang: 'en', ...rights }
  expect((await visitor.put(`/users/${user.id}`, { user_modify })).status).toBe(200)
  // Compares the whole answer, so that any other field that changed along would be noticed.
  expect((await visitor.get('/user/information')).body).toEqual({ ...user, lang: 'en' })
  expect((await visitor.put('/users/2', { user_modify })).status).toBe(403)
  expect((await visitor.post('/admin/configs', { settings: [] })).status).toBe(403)
})

it('keeps the profiles of the staff as they are where the platform says so', async () => {
  const { server, visitor } = await startServer()
  server.settings.setFlag('HAS_RESTRICTED_PROFILE_EDITING', true)
  const change = async (who: string) => {
    const one = await visitor(who)
    const { body: user } = await one.get('/user/information')
    // Sends a field that the flag protects together with one that it leaves free. For the employee
    // the job is ignored and the language saved, with no error for the whole request.
    await one.put(`/users/${user.id}`, { user_modify: { ...user, job: 'Autre', lang: 'en' } })
    const { job, lang } = (await one.get('/user/information')).body
    const { status } = await one.put('/profile/contents', { profile_contents: [] })
    return [job === 'Autre', lang, status]
  }
  expect(await change('employee@demo.test')).toEqual([false, 'en', 403])
  // The flag concerns the staff: somebody from outside may still change the job and the contents
  // of the profile.
  expect(await change('external@demo.test')).toEqual([true, 'en', 200])
  const employee = await visitor('employee@demo.test')
  // With the flag set, an employee cannot ask for the deletion of the account either.
  expect((await employee.post('/users/ask/delete')).status).toBe(403)
  await server.close()
})
