import { Config } from '@/core/config/config'

const extensions = ['.doc', '.docx', '.gif', '.jpeg', '.jpg', '.pdf', '.png', '.pptx', '.ppt', '.xlsx', '.xls', '.csv']

/** What the questions of a form may be limited to, for their files. */
export const getAllowedExtensions = () => extensions.filter((each) => !Config.excludedExtensions?.includes(each))
