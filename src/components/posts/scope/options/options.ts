/*
 * A tag that isn't among the known ones counts as none here.
 */
import type { FeedScope } from '@/components/posts/scope/feedScope'
import { showTagOptions } from './tagOptions'
import { showWorkspaceOptions } from './workspaceOptions'

export const showOptions = (scope: FeedScope) => (scope.tag ? showTagOptions(scope.tag) : showWorkspaceOptions(scope))
