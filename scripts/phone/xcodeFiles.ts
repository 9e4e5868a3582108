/**
 * Registers files in an Xcode project that has already been parsed, by changing its tables in
 * place; nothing here writes to disk. Both exported functions first look for an earlier entry and
 * stop if there is one, so that a second run adds nothing. Otherwise they hang a new entry into
 * the application's group and pass its key on to the build tables, which make Xcode copy it.
 */
interface Reference {
  isa: string
  path?: string
  [key: string]: unknown
}

interface Group {
  children: { value: string; comment: string }[]
}

/** The parts that are used here of the tool that reads Xcode's projects. */
export interface XcodeProject {
  generateUuid(): string
  pbxFileReferenceSection(): Record<string, Reference | string>
  findPBXGroupKey(criteria: { path: string }): string
  getPBXGroupByKey(key: string): Group
  getPBXVariantGroupByKey(key: string): Group
  findPBXVariantGroupKey(criteria: { name: string }): string | undefined
  pbxCreateVariantGroup(name: string): string
  addKnownRegion(name: string): void
  addToPbxBuildFileSection(file: object): void
  addToPbxResourcesBuildPhase(file: object): void
}

function addReference(xcode: XcodeProject, group: Group, path: string, type: string, name: string) {
  const key = xcode.generateUuid()
  const reference = { isa: 'PBXFileReference', lastKnownFileType: type, name, path, sourceTree: '"<group>"' }
  // The name also goes in as a plain string under `<key>_comment`, so whoever reads the section
  // meets strings among the objects.
  Object.assign(xcode.pbxFileReferenceSection(), { [key]: reference, [`${key}_comment`]: name })
  group.children.push({ value: key, comment: name })
  return key
}

const getApplication = (xcode: XcodeProject) => xcode.getPBXGroupByKey(xcode.findPBXGroupKey({ path: 'App' }))

function copyIntoApplication(xcode: XcodeProject, fileRef: string, basename: string) {
  const file = { uuid: xcode.generateUuid(), fileRef, basename, group: 'Resources' }
  xcode.addToPbxBuildFileSection(file)
  xcode.addToPbxResourcesBuildPhase(file)
}

/** Has Xcode copy a file into the application, unless it does already. */
export function addCopiedFile(xcode: XcodeProject, name: string, type: string) {
  const references = Object.values(xcode.pbxFileReferenceSection())
  // Comparing `path` with the name works because the reference below is added with the name as its
  // path.
  if (references.some((reference) => typeof reference === 'object' && reference.path === name)) return
  copyIntoApplication(xcode, addReference(xcode, getApplication(xcode), name, type, name), name)
}

/** The same for a file that there is once a language. */
export function addTranslatedFile(xcode: XcodeProject, name: string, languages: readonly string[]) {
  if (xcode.findPBXVariantGroupKey({ name })) return
  const key = xcode.pbxCreateVariantGroup(name)
  getApplication(xcode).children.push({ value: key, comment: name })
  // The build gets the group once, not the file of each language.
  copyIntoApplication(xcode, key, name)
  for (const language of languages) {
    xcode.addKnownRegion(language)
    const translations = xcode.getPBXVariantGroupByKey(key)
    // For `fr` and `Info.strings` the path is `fr.lproj/Info.strings`, and the entry is called
    // `fr`.
    addReference(xcode, translations, `${language}.lproj/${name}`, 'text.plist.strings', language)
  }
}
