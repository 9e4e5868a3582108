/** Pictures and films that may stand above a folder or a binder. */
export const coverExtensions = ['.gif', '.jpeg', '.jpg', '.png', '.mp4']
