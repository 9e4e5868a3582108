/**
 * How long unused drafts are kept, in ms. As long may a window ask what has become of one that it has sent, so the server
 * keeps its answers for that time: a shorter one would store things twice.
 */
export const lifetime = 30 * 24 * 60 * 60 * 1000
