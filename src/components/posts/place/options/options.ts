/*
 * Chooses whose options to show: a tag comes first, otherwise the place's workspace options.
 */
import type { Place } from '@/components/posts/place/place'
import { showTagOptions } from './tagOptions'
import { showWorkspaceOptions } from './workspaceOptions'

export const showOptions = (place: Place) => (place.tag ? showTagOptions(place.tag) : showWorkspaceOptions(place))
