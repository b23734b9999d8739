/** The server no longer has the requested file, usually because of an update. */
export class Gone extends Error {}

/** Status codes for a missing file. Some storage services answer 403 instead of 404. */
const GONE = [403, 404, 410];

/** Fetches a file. Throws `Gone` if the server doesn't have it, and a plain `Error` for other failures. */
export async function fetchFile(address: string, how?: RequestInit): Promise<Response> {
  const answer = await fetch(address, how);
  // Some servers answer with their start page instead of a 404.
  const isPage = answer.headers.get('content-type')?.startsWith('text/html');
  if (answer.ok && !isPage) return answer;
  throw new (answer.ok || GONE.includes(answer.status) ? Gone : Error)(`${address}: ${answer.status}`);
}
