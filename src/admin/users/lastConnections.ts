/*
 * Fetches the latest connections of an account, five at most by the count it asks for, and opens
 * their dialog. One shared reactive object holds them, so each new answer replaces the former.
 */
import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'
import { Accounts } from '@/services/people/accounts/accounts'
import { whileHere } from '@/core/router/currentPage'
import { act } from '@/services/actions'

interface UserConnection {
  created_at: string
  platform?: string
  app_version?: string
  app_build?: string
}

const count = 5

class LastConnectionsService {
  readonly modalName = 'last_connections'
  connections: UserConnection[] = []

  async open(user: { id: number }) {
    await act(user, 'connections', {
      isAside: true,
      send: () => Accounts.getLastXConnections(user, count) as Promise<UserConnection[]>,
      settle: whileHere((connections: UserConnection[]) => {
        // Filled before the dialog opens, which would otherwise start with the former account's
        // connections.
        this.connections = connections
        Modal.open(this.modalName)
      }),
    })
  }
}

export const LastConnections = reactive(new LastConnectionsService())
