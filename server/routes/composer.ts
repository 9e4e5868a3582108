/*
 * Takes posts through their life: they are created, previewed, edited, drafted, reviewed, deleted,
 * or suggested to a workspace and then accepted or declined. New posts run through submit and
 * create, which store an empty post first so that the form can be read against a real id. Edits
 * run through change, which compares the state before and after to settle dates, author, files and
 * news. The code counts on posts.all.update changing the post object in place, so whatever is
 * needed of the old state is read before it. A timer announces posts whose date has come.
 */
import { getWritten } from '../../src/services/posts/writtenText'
import { Flag, Known, Named } from '../bodies'
import { type Person, hasRole } from '../records/people'
import { type PostForm, PostForms, postForm, readDate } from '../records/postForms'
import { allFiles } from '../records/postAnswers'
import { PostNews } from '../records/postNews'
import type { Post } from '../records/posts'
import { allowed, checkSeen, defineRoutes, needs, refuse, takes } from '../requests'
import type { Workspace } from '../records/workspaces'

/** Creating, changing, scheduling, reviewing and deleting posts. */
export default defineRoutes((server) => {
  const { api, posts, workspaces, files, slots, badges, notices, settings, now } = server
  const forms = new PostForms(server)
  const news = new PostNews(server)

  // The fallback to workspace applies only when workspace_id is null or undefined. Archived
  // workspaces are refused even to people who may write there.
  const workspaceFor = (person: Person, form: PostForm): Workspace =>
    allowed(workspaces.all.get(form.workspace_id ?? form.workspace), (workspace) => {
      return !workspaces.isArchived(workspace) && workspaces.mayWrite(workspace, person)
    })

  /** Creates an empty post, and deletes it again if `fill` fails. */
  function start(workspace: Workspace, person: Person, fill: (post: Post) => void): Post {
    // The post begins as a draft, so each fill has to settle drafted_at itself. The timer at the
    // end looks for announced being false.
    const post = posts.add({ workspaceId: workspace.id, userId: person.id, drafted_at: now(), announced: false })
    try {
      fill(post)
    } catch (failure) {
      posts.all.remove(post.id)
      files.release(post.id)
      // Thrown on, so that the request still ends with the error that fill raised.
      throw failure
    }
    return post
  }

  /** When a post comes out: at its date, or now. One that is backdated stands among those of its day. */
  function dateOf(form: PostForm, workspace: Workspace, { postdated_at }: Partial<Post>) {
    // A backdated_at counts only if the workspace permits it and it lies before now: yesterday
    // gives yesterday, tomorrow gives the current time. A postdated_at wins over both.
    const past = workspace.post_can_be_backdated ? readDate(form.backdated_at) : null
    return postdated_at ?? (past && past < now() ? past : now())
  }

  /** Gives the author the points that the workspace gives for a post. */
  function credit(post: Post) {
    // A missing or non-numeric value becomes 0, and then nothing is credited. The amount is
    // returned because accepting a suggestion reports it to the client.
    const reward = Number(posts.workspaceOf(post).rewards) || 0
    if (reward) badges.credit({ id: post.userId }, reward, { postId: post.id })
    return reward
  }

  function create(form: PostForm, workspace: Workspace, person: Person, suggest = false) {
    // A workspace with a form takes only posts that bring workspace_form. Suggestions are exempt.
    if (workspace.formId && !form.workspace_form && !suggest) refuse(400)
    // Checked before the post exists, so a refused slot leaves nothing to undo. Suggestions never
    // take a slot.
    const slot = form.slot && !suggest ? slots.writable(form.slot, workspace.id, person) : null
    const post = start(workspace, person, (empty) => {
      // A suggestion may lack what the workspace requires, such as a folder: its owner adds that when accepting it.
      const fields = forms.read(form, workspace, person, empty, suggest)
      // A draft may still carry a date that does not fit its slot. The check is made up for in
      // change, once the post is saved as no draft.
      if (slot && !form.is_draft) slots.checkDate(slot, fields.postdated_at)
      // Refusing throws inside fill, which makes start remove the empty post.
      if (forms.isEmpty(fields)) refuse(400)
      const date = dateOf(form, workspace, fields)
      const statusId = workspaces.statusesOf(workspace.id).find((status) => status.default)?.id ?? null
      // The spread comes first so that the values worked out here win over those of the form. The
      // post remains a draft only if it has a slot; otherwise drafted_at is cleared.
      posts.all.update(empty.id, {
        ...fields,
        created_at: date,
        edited_at: date,
        updated_at: date,
        statusId,
        suggest,
        suggested: suggest,
        drafted_at: form.is_draft && slot ? now() : null,
        waiting_for_review: !suggest && forms.mustWait(form, workspace, person),
        expired_at: suggest && form.expire_at_option ? readDate(form.expired_at) : null,
      })
    })
    // Attached only after the post is filled, so that a form that fails cannot leave the slot tied
    // to a removed post.
    if (slot) slots.attach(slot, post)
    // A suggestion earns its points when it is accepted, not here.
    if (!suggest && !form.is_draft) credit(post)
    news.added(post)
    return posts.item(post, person)
  }

  /** Suggestions are sent to the owners of the chosen workspaces. All other posts are created in their workspace. */
  function submit(form: PostForm, person: Person) {
    // Ordinary posts answer with a single item, suggestions with a list of items.
    if (!form.suggest) return create(form, workspaceFor(person, form), person)
    if (!hasRole(person, 'ROLE_TOP_AMBASSADOR')) refuse(403)
    // An empty list counts as none: [3, 5] makes one post in each of the two workspaces, [] makes
    // one in workspace_id.
    const chosen = form.workspaces?.length ? form.workspaces : [form.workspace_id]
    // Two passes on purpose: permission is checked for all workspaces before the first post is
    // created, so one refusal does not leave posts in the others.
    return chosen
      .map((id) => allowed(workspaces.all.get(id), (one) => workspaces.maySuggest(one, person)))
      .map((workspace) => create(form, workspace, person, true))
  }
  api.post('/posts', takes(postForm), ({ user, body }) => submit(body, user))
  // Changes the post that post_id names, and creates one if there is none.
  api.post('/posts/custom', takes({ ...postForm, post_id: Known('read post') }), ({ user, named, body }) =>
    named.post ? change(named.post, body, user) : submit(body, user),
  )

  function change(post: Post, form: PostForm, person: Person) {
    if (!posts.mayEdit(post, person)) {
      // Whoever may not edit learns by 409 that the post is closed, and gets a plain 403 in the
      // other cases.
      if (posts.isClosed(post)) refuse(409, { error: 'REFUSED_CLOSED' })
      refuse(403)
    }
    const workspace = posts.workspaceOf(post)
    // From here to the update, the old state is collected: afterwards the same object holds the
    // new values.
    const isOut = posts.isPublished(post)
    const wasWaiting = post.waiting_for_review
    const slot = post.drafted_at ? slots.ofPost(post) : undefined
    if (slot) slots.writable(slot.id, workspace.id, person, post)
    const readers = posts.readers(post)
    const filesBefore = allFiles(post)
    const isHiding = posts.hidesAnswers(post, person)
    const fields = forms.read(form, workspace, person, post)
    if (forms.isEmpty(fields)) refuse(400)
    if (slot && !form.is_draft) slots.checkDate(slot, fields.postdated_at)
    // An approved post goes back to review only for a forbidden word, while a waiting or drafted
    // one is judged afresh. In both cases mustWait has the last word.
    const asksAgain = post.waiting_for_review || post.drafted_at || form.has_forbidden_word
    const waiting_for_review = !post.suggest && Boolean(asksAgain) && forms.mustWait(form, workspace, person)
    const isAuthor = post.userId === person.id
    // Whoever becomes the author can read all answers, also those of hidden fields.
    const isTakenOver = isOut && !isAuthor && !isHiding && !workspace.no_author_change_on_post_edit
    const date = fields.postdated_at ?? now()
    // With this setting, editing a published post leaves its updated_at and last_update_reason as
    // they were.
    const staysDown = isOut && settings.isOn('NO_UPDATE_POST_DATE_ON_EDIT')
    // A published post keeps its created_at, while one that is not out yet is dated anew. The
    // author's own edit clears sent_back, which lets reviewers decide again; an edit by others
    // leaves it. On a takeover post.userId is still the former author while this object is built:
    // author 7 with targets [4, 7] gives [7, 4].
    posts.all.update(post.id, {
      ...fields,
      waiting_for_review,
      sent_back: isAuthor ? false : post.sent_back,
      drafted_at: form.is_draft && slot ? now() : null,
      ...(isOut ? { edited_at: now() } : { created_at: date, edited_at: date }),
      ...(!staysDown && { updated_at: date }),
      ...(isOut && !staysDown && { last_update_reason: 'POST_EDITED' }),
      // Remembers which notifications were sent when the post was published.
      ...(isOut && {
        push_at_publish: fields.push_at_publish || post.push_at_publish,
        email_push_at_publish: fields.email_push_at_publish || post.email_push_at_publish,
      }),
      ...(isTakenOver && { userId: person.id }),
      // Who has written to chosen people still reads it.
      ...(isTakenOver &&
        Boolean(workspace.subscription_less) && { targetIds: [...new Set([post.userId, ...fields.targetIds!])] }),
    })
    // Here allFiles sees the updated post, so only dropped files go: with 1, 2, 3 before and 2, 4
    // after, 1 and 3 are removed.
    files.removeAll(filesBefore.filter((id) => !allFiles(post).includes(id)))
    // isOut tells the state before the edit. A published post that now has to wait therefore takes
    // the second branch.
    if (isOut && !waiting_for_review) {
      news.changed(post)
      news.named(post, form.mentionUserIds ?? [], person)
    } else if (!post.suggest) {
      // If somebody else's edit ends the wait, that edit is the approval, and the author hears of
      // it.
      if (wasWaiting && !waiting_for_review && !isAuthor) news.approved(post, person)
      news.added(post)
    }
    // Uses the readers collected before the update, since they are the ones who had the post.
    if (isOut && waiting_for_review) news.removed(post, readers)
    return posts.item(post, person)
  }
  api.put('/posts/:id(\\d+)', takes(postForm, needs({ id: 'read post' })), ({ user, named, body }) =>
    change(named.post, body, user),
  )

  api.post('/posts/preview', takes(postForm), ({ user, body }) => {
    const workspace = workspaceFor(user, body)
    // The ids that exist before the form is read; files that appear later belong to this preview
    // alone.
    const kept = new Set(files.attachments.all().map(({ id }) => id))
    // The last argument reads the form as leniently as a suggestion, so a post can be previewed
    // before it is complete.
    const post = start(workspace, user, (empty) =>
      posts.all.update(empty.id, { ...forms.read(body, workspace, user, empty, true), drafted_at: null }),
    )
    // Copied before the post is removed, so that the answer does not depend on stored objects.
    const item = structuredClone(posts.item(post, user))
    posts.all.remove(post.id)
    // New files are shown from where they were uploaded, as their ids are only temporary.
    const shown = JSON.stringify(item, (_key, value) => {
      // JSON.stringify leaves out keys that are undefined, so a new file is sent without any id.
      const isNewFile = value?.hard_name && !kept.has(value.id)
      return isNewFile ? { ...value, id: undefined } : value
    })
    files.release(post.id)
    return JSON.parse(shown)
  })

  api.post('/posts/:id(\\d+)/draft', needs({ id: 'own post' }), ({ user, named: { post } }) => {
    if (posts.isPublished(post)) refuse(409, { error: 'REFUSED_DECIDED' })
    posts.all.update(post.id, { drafted_at: now() })
    return posts.item(post, user)
  })

  // Reviewing

  const managing = needs({ id: 'manage post' })
  /** Two managers may review the same post: the second one is told what the first has decided. */
  function checkWaiting({ waiting_for_review, sent_back }: Post) {
    // Both flags are needed: approval ends the wait, but sending back leaves waiting_for_review
    // true.
    if (!waiting_for_review) refuse(409, { error: 'REFUSED_ACCEPTED' })
    if (sent_back) refuse(409, { error: 'REFUSED_SENT_BACK' })
  }
  api.put('/posts/:id(\\d+)/publish', takes(postForm, managing), ({ user, named: { post }, body, query }) => {
    checkWaiting(post)
    checkSeen(query, getWritten(posts.record(post, user)))
    // Read while the post still waits, as news.changed below needs those who could read it before
    // approval.
    const others = posts.readers(post)
    // The client sends the whole post, with the moderator's changes.
    const workspace = posts.workspaceOf(post)
    // If the body is not about this post, its fields are ignored and only the dates and the review
    // marks change.
    const fields: Partial<Post> = body.id === post.id ? forms.read(body, workspace, user, post) : {}
    const date = dateOf(body, workspace, fields)
    const dates = { created_at: date, edited_at: date, updated_at: date, reviewed_at: now() }
    posts.all.update(post.id, { ...fields, ...dates, waiting_for_review: false, sent_back: false, reviewerId: user.id })
    news.approved(post, user)
    news.changed(post, user, others) // before anybody writes on, they see that others read it
    news.added(post)
  })
  // Despite the path, id is the post's and not a user's, as managing resolves it.
  api.post('/users/:id(\\d+)/posts/reviews/edits', managing, ({ user, named: { post }, query }) => {
    checkWaiting(post)
    checkSeen(query, getWritten(posts.record(post, user)))
    // The post goes on waiting. The author's next edit clears sent_back in change.
    posts.all.update(post.id, { sent_back: true })
    news.sentBack(post, user)
  })

  api.delete('/posts/:id(\\d+)', needs({ id: 'delete post' }), ({ user, named: { post }, query }) => {
    checkSeen(query, getWritten(posts.record(post, user)))
    const readers = posts.readers(post)
    // Only marked as deleted, unlike failed and previewed posts, which are removed from the
    // collection.
    posts.all.update(post.id, { deleted_at: now() })
    badges.forgetPost(post)
    notices.all.removeWhere(({ postId }) => postId === post.id)
    news.removed(post, readers)
  })

  // Suggestions

  api.get('/user/posts/user/suggests', ({ user }) =>
    posts.all
      .filter((post) => post.userId === user.id && post.suggested && !post.suggestion_closed)
      .map((post) => {
        // Accepting overwrites created_at, so the two times are put back for the author: suggested
        // at 9:00 and accepted at 11:00 shows created_at 9:00 and updated_at 11:00. Without
        // suggested_at the record stays as it is.
        const { suggested_at, created_at } = post
        const decision = suggested_at && { created_at: suggested_at, updated_at: created_at }
        return { post: { ...posts.record(post, user), ...decision } }
      }),
  )
  api.post('/posts/suggests/status/:id(\\d+)', needs({ id: 'own suggestion' }), ({ named }) => {
    // Only takes the suggestion off its author's list; the decision about it is untouched.
    posts.all.update(named.suggestion.id, { suggestion_closed: true })
  })
  const deciding = takes({ post_id: Named('accept suggestion'), accepted: Flag })
  api.post('/posts/suggested', deciding, ({ user, named: { suggestion: post }, body, query }) => {
    // An accepted suggestion has lost suggest and a declined one has deleted_at, so a second
    // decision is told how the first went.
    if (!post.suggest) refuse(409, { error: 'REFUSED_ACCEPTED' })
    if (post.deleted_at) refuse(409, { error: 'REFUSED_DECLINED' })
    checkSeen(query, getWritten(posts.record(post, user)))
    if (!body.accepted) return void posts.all.update(post.id, { deleted_at: now() })
    // Keeps the original created_at as suggested_at before it is replaced. The suggested flag
    // stays true, which keeps the post on its author's list.
    const dates = { suggested_at: post.created_at, created_at: now(), edited_at: now(), updated_at: now() }
    posts.all.update(post.id, { suggest: false, ...dates })
    news.added(post)
    const reward = credit(post)
    return reward ? { reward } : {}
  })

  // Announces scheduled posts when they are published.
  const timer = setInterval(() => {
    for (const post of posts.all.filter((one) => !one.announced && posts.isPublished(one))) news.added(post)
  }, 5000).unref()
  // Without this, a closed server would go on announcing for as long as the process runs.
  api.addHook('onClose', async () => clearInterval(timer))
})
