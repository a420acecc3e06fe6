/**
 * Whether a response is the file of the app that was requested. If that is missing, many web servers send a web page
 * instead.
 */
export const isRequestedFile = ({ ok, headers }: Response) => ok && !headers.get('content-type')?.includes('text/html')
