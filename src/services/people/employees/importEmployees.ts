import { Http } from '@/core/http'
import type { EmployeeImportConfig, ImportedEmployee } from './records'

/** The staff lists that the platform takes in, and the people who came with them. */
class ImportEmployeesService {
  getAllConfigs() {
    return Http.get<EmployeeImportConfig[]>('/import/employee/configs')
  }

  /** One that has an id is changed, any other is new. */
  saveConfig(config: EmployeeImportConfig) {
    return Http.post('/import/employee/config', { config })
  }

  deleteConfig({ id }: Pick<EmployeeImportConfig, 'id'>) {
    return Http.delete(`/import/employee/config/${id}`)
  }

  getEmployeesByType({ id }: Pick<EmployeeImportConfig, 'id'>, page: number) {
    return Http.get<ImportedEmployee[]>(`/employee/list/${id}`, { params: { page } })
  }
}

export const ImportEmployees = new ImportEmployeesService()
