/*
 * Checks that the import configuration is merged column by column when a colleague has saved in
 * the meantime, and that only a column changed by both leads to a question.
 */
import { expect, it, vi } from 'vitest'
import { Conflicts } from '@/components/ui/editing/conflicts'
import { Modal, toModalRecord } from '@/core/modal/modal'
import { User } from '@/core/user/user'
import { ImportEmployees } from '@/services/people/employees/importEmployees'
import { configPanel } from './configPanel'

it('joins the columns that two people have set, and asks about the one that both have', async () => {
  Object.assign(User, { user: { id: 1 } })
  // Both modals are needed: the edit opens the first, and the clash during the save opens the
  // second.
  for (const { modalName } of [configPanel, Conflicts]) Modal.register(toModalRecord(modalName))
  const stored = { id: 3, name: 'Saisonniers', configs: { key: 0, email: 1 }, custom_values: [] as [] }
  vi.spyOn(ImportEmployees, 'getAllConfigs').mockResolvedValue([
    { ...stored, configs: { key: 0, email: 4, phone_number: 6 } },
  ])
  const save = vi.spyOn(ImportEmployees, 'saveConfig').mockResolvedValue({})
  configPanel.edit(stored).catch(() => {})
  Object.assign(configPanel.model!.configs, { email: '2', lang: '52' })
  Object.assign(configPanel.model!.custom_values, { lang: 'it' })
  const saving = configPanel.save()
  // The columns count from zero, so the own '2' reads C and the colleague's 4 reads E. The save
  // stays pending until the choice below.
  await vi.waitFor(() => expect(Conflicts.conflicts).toMatchObject([{ label: 'UI_EMAIL', own: 'C', theirs: 'E' }]))
  Conflicts.choose('theirs')
  await saving
  expect(save.mock.lastCall![0]).toEqual({
    id: 3,
    name: 'Saisonniers',
    custom_values: { lang: 'it' },
    configs: { key: '0', email: '4', phone_number: '6', lang: '52' },
  })
})
