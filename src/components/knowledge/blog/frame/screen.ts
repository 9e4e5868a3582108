/*
 * Bundles the blog's frame component with the loader of its categories.
 */
import { Blog } from '@/services/knowledge/blog/blog'

export { default } from './BlogFrame.vue'

export const loadCategories = (isPublic: boolean) => Blog.getBlogCategories(isPublic)
