/** The server answers, but hasn't got the file: an update has taken it away. */
export class Gone extends Error {}

/** Some storage services forbid what they haven't got. */
const GONE = [403, 404, 410];

export async function fetchFile(address: string, how?: RequestInit): Promise<Response> {
  const answer = await fetch(address, how);
  // Some servers send their start page in place of what they haven't got.
  const isPage = answer.headers.get('content-type')?.startsWith('text/html');
  if (answer.ok && !isPage) return answer;
  throw new (answer.ok || GONE.includes(answer.status) ? Gone : Error)(`${address}: ${answer.status}`);
}
