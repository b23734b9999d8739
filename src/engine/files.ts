/** The server no longer has the requested file, usually because of an update. */
export class FileGoneError extends Error {}

/** Status codes for a missing file. Some storage services answer 403 instead of 404. */
const GONE_STATUSES = [403, 404, 410];

/** Fetches a file. Throws `FileGoneError` if the server doesn't have it, and a plain `Error` for other failures. */
export async function fetchFile(address: string, options?: RequestInit): Promise<Response> {
  const response = await fetch(address, options);
  // Some servers answer with their start page instead of a 404.
  const isPage = response.headers.get('content-type')?.startsWith('text/html');
  if (response.ok && !isPage) return response;
  throw new (response.ok || GONE_STATUSES.includes(response.status) ? FileGoneError : Error)(
    `${address}: ${response.status}`,
  );
}
