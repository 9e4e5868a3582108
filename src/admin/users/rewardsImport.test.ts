/*
 * Checks that the late answer to a cancelled import neither closes the dialog nor replaces the
 * file chosen since. The test holds the answer back in a promise and resolves it by hand.
 */
import { expect, it, vi } from 'vitest'
import { joinFiles } from '@/components/files/joinDocument/joinFiles'
import { Modal, toModalRecord } from '@/core/modal/modal'
import { Accounts } from '@/services/people/accounts/accounts'
import { RewardsImport } from './rewardsImport'

vi.mock('@/components/files/joinDocument/joinFiles')

it('leaves a dialog that was opened again alone when the answer to the former import comes', async () => {
  Modal.register(toModalRecord(RewardsImport.modalName))
  const choose = async (name: string) => {
    vi.mocked(joinFiles).mockResolvedValueOnce([{ name }] as never)
    RewardsImport.open()
    await RewardsImport.chooseFile()
  }
  // The promise below runs its function at once, so this is the real resolve before the import
  // starts.
  let answer = (_counts: Record<string, number>) => {}
  vi.spyOn(Accounts, 'postUserRewardsImport').mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))

  await choose('mars.csv')
  const sending = RewardsImport.importUserRewards()
  RewardsImport.cancel()
  await vi.waitFor(() => expect(Modal.isOpen(RewardsImport.modalName)).toBe(false))
  await choose('avril.csv')
  answer({ total_user_rewards_imported: 3 })
  await sending
  // Lets pending promise callbacks finish, so that a wrong closing would show in the checks.
  await new Promise((resolve) => setTimeout(resolve))
  expect(Modal.isOpen(RewardsImport.modalName)).toBe(true)
  expect(RewardsImport.file).toMatchObject({ name: 'avril.csv' })
})
