/** Whether a file of the app has come. Many web servers answer with a page where one is missing. */
export const hasArrived = ({ ok, headers }: Response) => ok && !headers.get('content-type')?.includes('text/html')
