/*
 * Asks each rule in the table about cases it must allow and cases it must refuse, with one test
 * for each rule. `ask` turns a short `Case` into a post and a `CardContext` by laying the given
 * parts over defaults: a viewer without roles or rights, on none of the special pages, before
 * somebody else's post in somebody else's workspace. A case so names only what matters to it, and
 * `{}` is that plain viewer. The last test checks which form answers are shown, with a context of
 * its own.
 */
import { expect, test } from 'vitest'
import { getVisibleAnswers, rules, type CardContext, type RuleName } from './permissions'
import type { Post, WorkspaceFormInputValue } from './records'

interface Case {
  roles?: string[]
  /** Rights on the workspace. */
  rights?: ('read' | 'write' | 'admin')[]
  /** Where the card stands. */
  at?: keyof CardContext['page']
  /**
   * Goes into the context as it is, whereas `viewer`, `workspace` and `post` are laid over
   * defaults.
   */
  card?: object
  viewer?: object
  workspace?: object
  post?: object
}

/**
 * These ids match the defaults in `ask`: 2 wrote the post and 3 owns the workspace, while the
 * viewer is 1 unless a case says otherwise.
 */
const author = { viewer: { id: 2 } }
const owner = { viewer: { id: 3 } }
const admin = { roles: ['ROLE_ADMIN'] }
/**
 * Names no user. In the rows of `isAllowToComment`, a final status refuses comments when it names
 * user 9, but not when it names the viewer or nobody.
 */
const final = { post_status: { final: true } }

/**
 * `at` turns on a single one of these, so a case stands on one page at most.
 */
const nowhere = { isSlots: false, isReview: false, isScheduled: false, isAdminReview: false, isSinglePost: false }

function ask(name: RuleName, { roles = [], rights = [], at, card = {}, viewer, workspace, post }: Case) {
  // `post` is spread last, so a case can replace the author or the lists.
  const record = { id: 5, user: { id: 2 }, attachments: [], workspace_form_input_values: [], ...post }
  const context = {
    viewer: { id: 1, ...viewer },
    hasRole: (role: string) => roles.includes(role),
    rights: Object.fromEntries((['read', 'write', 'admin'] as const).map((right) => [right, rights.includes(right)])),
    page: { ...nowhere, ...(at && { [at]: true }) },
    card,
  } as unknown as CardContext
  // A case changes single fields of the workspace: `{ only_writer_can_comment: true }` keeps owner
  // 3. A `workspace` within `post` would replace it whole, as `record` is spread after it.
  return rules[name]({ workspace: { id: 4, owner: { id: 3 }, ...workspace }, ...record } as unknown as Post, context)
}

const review = { waiting_for_review: true }
/**
 * On a workspace `post_status` is an array, on a post a single object as in `final`.
 */
const withStatuses = { post_status: [{ id: 1 }] }
const everybodyEdits = { allow_workspace_admin_to_edit_all_posts: true }

// Many refusals differ from an allowed case in one point, which shows what the rule depends on.
// For `canWriteResume` both cases have the same two tags, and only their order differs. The right
// to write doesn't include reading, as `isAllowToRead` shows. For `canSeeStrictReach` a count of 0
// is no reason to refuse, whereas a missing `ROLE_ADMIN` is.
test.each<[RuleName, yes: Case[], no: Case[]]>([
  [
    'isAllowToRead',
    [admin, author, owner, { rights: ['read'] }, { rights: ['admin'] }, { post: { targetUsers: [{ id: 1 }] } }],
    [{}, { rights: ['write'] }],
  ],
  [
    'isAllowToComment',
    [
      {},
      { post: { post_status: { final: true, user: { id: 1 } } } },
      { post: final },
      { ...author, post: { locked: true } },
      { rights: ['write'], workspace: { only_writer_can_comment: true } },
    ],
    [
      { post: { post_status: { final: true, user: { id: 9 } } } },
      { post: { locked: true } },
      { workspace: { only_writer_can_comment: true } },
    ],
  ],
  [
    'canComment',
    [
      {},
      { roles: ['HAS_LIKES'], card: { doComment: true } },
      { roles: ['HAS_LIKES'], workspace: { reactions: [{}] } },
      { roles: ['HAS_LIKES'], at: 'isSlots' },
      { roles: ['HAS_LIKES'], card: { isAdminTagFeed: true, showComments: true } },
    ],
    [
      { roles: ['HAS_LIKES'] },
      { card: { hideAll: true } },
      { card: { isPostPreview: true } },
      { card: { isAdminTagFeed: true } },
      { ...author, at: 'isScheduled' },
    ],
  ],
  [
    'canLike',
    [{ roles: ['HAS_LIKES'] }, { roles: ['HAS_LIKES'], workspace: { reactions: [{ deleted_at: '2027-01-01' }] } }],
    [{}, { roles: ['HAS_LIKES'], post: final }, { roles: ['HAS_LIKES'], post: review }],
  ],
  [
    'canReact',
    [{ workspace: { reactions: [{}] } }],
    [{ workspace: { reactions: [] } }, { workspace: { reactions: [{}] }, at: 'isReview', post: { postdated_at: 'x' } }],
  ],
  [
    'canReviewPost',
    [
      { post: review, at: 'isReview', rights: ['admin'] },
      { post: review, at: 'isReview', ...owner },
      { post: review, at: 'isAdminReview', ...admin },
      { post: review, at: 'isSlots', viewer: { isTrackAdmin: true } },
      { post: review, at: 'isSlots', card: { slot: { track: { trackWorkspaceAdmins: [{ id: 1 }] } } } },
    ],
    [
      { post: review, rights: ['admin'] },
      { post: { ...review, drafted_at: 'x' }, at: 'isReview', rights: ['admin'] },
      { post: review, at: 'isSlots', viewer: { isTrackAdmin: true }, card: { slot: { track: {} } } },
    ],
  ],
  [
    'allowToEdit',
    [
      { ...author, post: review, at: 'isSinglePost' },
      { rights: ['write'], workspace: { allow_writer_to_edit_all_posts: true } },
      { rights: ['admin'], workspace: everybodyEdits, at: 'isSlots' },
    ],
    [
      { ...author, post: review },
      { ...admin, workspace: everybodyEdits },
      { rights: ['admin'], workspace: everybodyEdits, at: 'isReview' },
      { ...admin, rights: ['admin'], workspace: everybodyEdits, at: 'isAdminReview', post: review },
      { rights: ['admin'], workspace: everybodyEdits, at: 'isSlots', post: { drafted_at: 'x' } },
    ],
  ],
  [
    'canEditPostStatus',
    [
      { rights: ['admin'], workspace: withStatuses },
      { ...author, workspace: { ...withStatuses, can_writer_change_status: true } },
    ],
    [
      { rights: ['admin'] },
      { ...author, workspace: withStatuses },
      { rights: ['admin'], workspace: withStatuses, post: final },
    ],
  ],
  [
    'canEdit',
    [
      author,
      { roles: ['ROLE_ADMIN', 'HAS_ALLOW_ADMIN_TO_EDIT_POST'], workspace: { not_editable: true } },
      { ...author, workspace: { post_must_be_reviewed: true }, post: review },
    ],
    [
      admin,
      { ...author, post: final },
      { ...author, workspace: { not_editable: true } },
      { ...author, workspace: { post_must_be_reviewed: true } },
    ],
  ],
  ['canReport', [{}, { roles: ['ROLE_INTERNAL', 'HAS_REPORT_FOR_ALL_USERS'] }], [author, { roles: ['ROLE_INTERNAL'] }]],
  ['canDelete', [author, owner, admin], [{ rights: ['admin'] }, { ...author, workspace: { not_editable: true } }]],
  ['canFollow', [{}, author], [{ viewer: { id: 2, default_subscription_type: 2 } }]],
  [
    'canWriteResume',
    [{ card: { shownTags: [{ admin: false }, { admin: true, tagUsers: [{ id: 1 }] }] } }],
    [{}, { card: { shownTags: [{ admin: true, tagUsers: [{ id: 1 }] }, { admin: false }] } }],
  ],
  [
    'canSeeStrictReach',
    [{ roles: ['ROLE_ADMIN', 'DISPLAY_STRICT_REACH_METRICS'], post: { confirmed_post_consultations: 0 } }],
    [{ roles: ['DISPLAY_STRICT_REACH_METRICS'], post: { confirmed_post_consultations: 4 } }],
  ],
])('%s', (name, yes, no) => {
  // The case is compared along with the answer so that a failure prints it, as the title names
  // only the rule. A rule has to return a real boolean: a truthy object or `undefined` fails.
  for (const each of yes) expect([each, ask(name, each)]).toEqual([each, true])
  for (const each of no) expect([each, ask(name, each)]).toEqual([each, false])
})

test('hidden answers are for who answers for the post, and some for nobody', () => {
  // The three are open, hidden, and hidden for admins as well, in this order, so the slices below
  // are the first one or two.
  const answers = [{}, { hidden: true }, { hidden: true, hidden_for_admin: true }].map((workspace_form_input) => ({
    workspace_form_input,
  })) as WorkspaceFormInputValue[]
  const post = { user: { id: 2 }, workspace: {} } as unknown as Post
  // No roles, rights or owner are given, so being the author, id 2, is all that sets the two
  // viewers apart.
  const see = (id: number) =>
    getVisibleAnswers(answers, post, { viewer: { id }, hasRole: () => false, rights: {} } as unknown as CardContext)
  expect([see(1), see(2)]).toEqual([answers.slice(0, 1), answers.slice(0, 2)])
})
