/*
 * Sends the requests for staff lists: the configurations that describe them, the people imported
 * with one, and the import itself. Except for the two listing calls, whose answers go through a
 * shape, results come back as the server sends them.
 */
import { list } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { importConfigShape, importedEmployeeShape, type EmployeeImportConfig } from './records'

/** Imports staff lists, and the people in them. */
class ImportEmployeesService {
  getAllConfigs() {
    return Http.get('/import/employee/configs', { reads: list(importConfigShape) })
  }

  /** Changes the configuration if it has an id, otherwise creates one. */
  saveConfig(config: EmployeeImportConfig) {
    // Creating and changing share one path, so the missing id alone makes `doubles` true.
    return Http.post('/import/employee/config', { config }, { doubles: !config.id })
  }

  deleteConfig({ id }: Pick<EmployeeImportConfig, 'id'>, seen?: string) {
    return Http.delete(apiPath`/import/employee/config/${id}`, { seen })
  }

  getEmployeesByType({ id }: Pick<EmployeeImportConfig, 'id'>, page: number) {
    return Http.get(apiPath`/employee/list/${id}`, { params: { page }, reads: list(importedEmployeeShape) })
  }

  /**
   * A dry run posts the same body to the same path as a real import; only `dryRun` differs, and it
   * also turns `doubles` off.
   */
  importEmployee(file: object, dryRun: boolean, configId?: number, onlyCreate = false) {
    const body = { file, dryRun, configId, onlyCreate }
    return Http.post<Record<string, number>>('/imports/employees', body, { doubles: !dryRun })
  }
}

export const ImportEmployees = new ImportEmployeesService()
