/*
 * Lists, edits and deletes the follow rules of one workspace. `openFollowRules` puts a new
 * instance into the shared `followRules` and opens the list; the instance asks for its rules as
 * soon as it is made. Editing goes through `rulePanel`, which gets that instance as its `about`,
 * and the fields find the workspace there. `toModel` turns a rule into what the form works with,
 * both when editing starts and when the panel loads the rule again.
 */
import { reactive, shallowRef } from 'vue'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { toOptions } from '@/components/ui/controls/offered'
import { addressHint, pasteAddresses, tellUnknown } from '@/components/ui/form/addresses'
import { choices, list, longText, picker, select, type FormField } from '@/components/ui/form/fields'
import { removeFrom } from '@/components/ui/list/editing'
import { ask } from '@/core/alert/questions'
import { Modal } from '@/core/modal/modal'
import { sendRequest, type Request } from '@/core/request'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { ofPerson } from '@/core/user/person'
import type { Workspace, WorkspaceFormInput } from '@/services/workspaces/records'
import type { PushType, QuerySubscriptionRule } from '@/services/workspaces/workspaceQuerySubscription/records'
import { toFollowRuleState } from '@/services/workspaces/workspaceQuerySubscription/comparedState'
import { WorkspaceQuerySubscription } from '@/services/workspaces/workspaceQuerySubscription/workspaceQuerySubscription'

/**
 * Holds the whole input instead of its id, since the form takes the label and the values on offer
 * from it.
 */
interface Condition {
  field: WorkspaceFormInput | null
  value: string | null
}
/**
 * Differs from the rule in two places: conditions carry their inputs, and the people are one text
 * with a line for each.
 */
type RuleModel = Partial<Omit<QuerySubscriptionRule, 'query' | 'users'>> & { query: Condition[]; users: string }

/** Who is told of which posts of a workspace. */
class FollowRules {
  readonly request: Request<QuerySubscriptionRule[]>

  constructor(readonly workspace: Workspace) {
    this.request = sendRequest(() => this.read())
  }

  /**
   * Apart from `request`, the panel calls this too, when it needs the rules as they are now.
   */
  read() {
    return WorkspaceQuerySubscription.getWorkspaceQuerySubscriptionByWorkspace(this.workspace.id)
  }

  /** Conditions name a field by its id. */
  findInput(field: QuerySubscriptionRule['query'][number]['field']) {
    // The field comes as an object or as a bare id: an object with the id "7", "7" and 7 all lead
    // to the same input.
    const id = Number(typeof field === 'object' ? field.id : field)
    const inputs = this.workspace.workspace_form?.workspace_form_inputs ?? []
    // Null if the form of the workspace has no such input.
    return inputs.find((input) => Number(input.id) === id) ?? null
  }

  /** What a rule asks for, line by line. One without conditions is known by its people. */
  describe({ query = [], post_statuses = [], users = [] }: QuerySubscriptionRule) {
    // Missing parts drop out together with their separator, so a condition without a value ends
    // with the field's label. The people appear only if there are no conditions, even where
    // statuses are listed. `[users].flat()` takes a single entry as well as a list.
    return [
      ...query.map(({ field, value }) =>
        [t('WORKSPACE_FORM_FIELD'), this.findInput(field)?.label, value].filter(Boolean).join(' : '),
      ),
      ...post_statuses.map(({ label }) => punctuate(t('POST_STATUS_LABEL'), ':', label)),
      ...(query.length ? [] : [punctuate(t('ADMIN_MANAGE_USERS_GLOBAL_TITLE'), ':', [users].flat().join(', '))]),
    ]
  }

  toModel({ query = [], users = [], push_type, ...rule }: QuerySubscriptionRule): RuleModel {
    return {
      ...rule,
      push_type: push_type == null ? undefined : (`${push_type}` as PushType), // some servers send a number
      query: query.map(({ field, value = null }) => ({ field: this.findInput(field), value })),
      users: [users].flat().join('\n'),
    }
  }

  async edit(rule?: QuerySubscriptionRule) {
    // A new rule starts without a push type, which the form then demands.
    const model = rule ? this.toModel(rule) : { query: [], post_statuses: [], users: '' }
    // What the save returns doesn't matter here; `true` merely tells a saved form from a dismissed
    // one.
    const saved = await ask(rulePanel.edit(model, { about: this, parent: this.workspace.id }).then(() => true))
    if (!saved) return
    this.request.value = null // nobody goes on with the rule as it was
    // Not awaited, so `edit` ends while the list is still loading.
    this.request.send()
  }

  remove(rule: QuerySubscriptionRule) {
    return removeFrom(this.request, rule, {
      title: 'ADMIN_LEVEL_RULE_DELETE_CONFIRM',
      subject: this.describe(rule).join(', '),
      text: 'UI_DELETE_RULE',
      button: 'UI_DELETE_LABEL',
      toState: toFollowRuleState,
      send: (state) => WorkspaceQuerySubscription.delete(rule.id!, state),
    })
  }
}

export const listName = 'manage_followers_list'
/** Those that the list shows. */
export const followRules = ofPerson(shallowRef<FollowRules | null>(null))

export function openFollowRules(workspace: Workspace) {
  // The ref is shallow and would notice only a new instance; `reactive` lets the list follow
  // changes inside it as well. Each opening makes its own instance, so nothing of another
  // workspace remains.
  followRules.value = reactive(new FollowRules(workspace)) as FollowRules
  Modal.open(listName)
}

export const rulePanel = new EditPanel<RuleModel, unknown, FollowRules>({
  name: 'manage_followers_form',
  // Picks the rule out of a fresh list; undefined if it is gone.
  async load({ id }, rules) {
    const rule = (await rules.read()).find((each) => Number(each.id) === Number(id))
    return rule && rules.toModel(rule)
  },
  // New and edited rules take the same request, and an edited one keeps its id through the spread.
  // `users` goes out as the text of the form, which the cast covers.
  save: (rule, { workspace }) =>
    WorkspaceQuerySubscription.postWorkspaceQuerySubscription({ ...rule, workspace } as QuerySubscriptionRule).then(
      tellUnknown,
    ),
})

/**
 * The keys are the values of the options, the names end the translation keys: 1 gives
 * WORKSPACE_SUBSCRIPTION_PUSH_TYPE_NOTIF.
 */
const pushTypes: Record<PushType, string> = { 0: 'EMAIL', 1: 'NOTIF', 2: 'BOTH' }

/**
 * Only inputs with given values can be asked for. Without an `about` the list is empty.
 */
const getInputs = () =>
  (rulePanel.about?.workspace.workspace_form?.workspace_form_inputs ?? []).filter(({ values }) => values?.length)

const conditionFields: FormField<Condition>[] = [
  picker('field', 'UI_FIELD', {
    isHalf: true,
    props: () => ({ options: getInputs(), textOf: ({ label }: WorkspaceFormInput) => label }),
    // The former value belongs to the former field, so it mustn't outlive the change.
    onChange: (_field, condition) => (condition.value = null),
  }),
  select('value', 'UI_VALUE', ({ field, value }) => toOptions(field?.values, value), {
    isHalf: true,
    isShown: ({ field }) => Boolean(field),
  }),
]

/**
 * One condition without a value passes. Of several, at least one needs a value: null and null are
 * refused, null and "x" are accepted.
 */
const isUseless = (conditions: Condition[]) => conditions.length > 1 && conditions.every(({ value }) => !value)

/**
 * Call it once the panel has its `about`: whether conditions can be added is settled during this
 * call, while inputs and statuses are read later, through functions.
 */
export const getRuleFields = (): FormField<RuleModel>[] => [
  list('query', 'WORKSPACE_FORM_FIELD', conditionFields, {
    check: (conditions) => isUseless(conditions as Condition[]) && 'WORKSPACE_SUBSCRIPTION_NO_CONDITION',
    props: {
      // A function, so that each added condition is an object of its own.
      blank: (): Condition => ({ field: null, value: null }),
      addLabel: 'WORKSPACE_SUBSCRIPTION_ADD_CONDITION_LABEL',
      cantAdd: !getInputs().length,
    },
  }),
  picker('post_statuses', 'WORKSPACE_SUBSCRIPTION_STATUS_LABEL', {
    isShown: () => Boolean(rulePanel.about?.workspace.post_status),
    props: () => ({
      multiple: true,
      placeholder: t('WORKSPACE_SUBSCRIPTION_STATUS_LABEL'),
      options: rulePanel.about?.workspace.post_status,
    }),
  }),
  longText('users', 'WORKSPACE_SUBSCRIPTION_USER_LABEL', {
    hint: addressHint,
    props: { onPaste: pasteAddresses },
  }),
  choices(
    'push_type',
    'WORKSPACE_SUBSCRIPTION_PUSH_TYPE_LABEL',
    () =>
      Object.entries(pushTypes).map(([value, name]) => ({
        value,
        name: t(`WORKSPACE_SUBSCRIPTION_PUSH_TYPE_${name}`),
      })),
    { required: 'WORKSPACE_SUBSCRIPTION_NO_PUSH_TYPE' },
  ),
]
