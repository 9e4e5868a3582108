/** The server's pages; a shorter one is the last. */
export const employeesOnPage = 45
