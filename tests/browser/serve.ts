import type { TestProject } from 'vitest/node';
import { serveBuild } from '../../scripts/serveBuild.ts';

declare module 'vitest' {
  export interface ProvidedContext {
    /** Address of the built game. */
    address: string;
    /** Folder with the files of the built game. */
    folder: string;
  }
}

export default async function serve(project: TestProject): Promise<() => Promise<void>> {
  const { address, folder, close } = await serveBuild();
  project.provide('address', address);
  project.provide('folder', folder);
  return close;
}
