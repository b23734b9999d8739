import type { TestProject } from 'vitest/node';
import { serveBuild } from '../../scripts/serveBuild.ts';

declare module 'vitest' {
  export interface ProvidedContext {
    /** Where the built game is served. */
    address: string;
    /** Where its files lie. */
    folder: string;
  }
}

export default async function serve(project: TestProject): Promise<() => Promise<void>> {
  const { address, folder, close } = await serveBuild();
  project.provide('address', address);
  project.provide('folder', folder);
  return close;
}
