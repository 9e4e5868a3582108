import { Config } from '@/core/config/config'

const extensions = ['.doc', '.docx', '.gif', '.jpeg', '.jpg', '.pdf', '.png', '.pptx', '.ppt', '.xlsx', '.xls', '.csv']

/** The extensions to which a form's question for files can be limited. */
export const getAllowedExtensions = () =>
  [...extensions, ...(Config.addedExtensions ?? [])].filter((each) => !Config.excludedExtensions?.includes(each))
