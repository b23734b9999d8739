import type { WindowKind } from '../../contracts/windows.ts';
import { tip } from '../../core/tip.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';

type Makers = Record<string, (...args: never[]) => GameWindow | undefined>;

/** Describes windows whose code comes when the first of them opens: nobody waits for it at the start. */
export function distant<Module extends Makers>(fetch: () => Promise<Module>) {
  let module: Module | undefined;
  const code = {
    get there() {
      return module !== undefined;
    },
    async load() {
      try {
        module ??= await fetch();
      } catch {
        tip('网络状态异常，请检查网络');
      }
    },
  };
  return <Name extends keyof Module>(
    name: Name,
    kind: Omit<WindowKind<Parameters<Module[Name]>>, 'make' | 'code'> = {},
  ): WindowKind<Parameters<Module[Name]>> => ({ ...kind, code, make: (...args) => module?.[name](...args) });
}
