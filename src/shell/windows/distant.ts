import type { WindowKind } from '../../contracts/windows.ts';
import { tip } from '../../core/tip.ts';
import { after } from '../../engine/clock.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';

type Makers = Record<string, (...args: never[]) => GameWindow | undefined>;

/** Nobody is kept longer from playing on, in seconds; code that comes later is there for the next tap. */
const PATIENCE = 5;

/** Describes windows whose code comes when the first of them opens: nobody waits for it at the start. */
export function distant<Module extends Makers>(fetch: () => Promise<Module>) {
  let module: Module | undefined;
  const code = {
    get there() {
      return module !== undefined;
    },
    async load() {
      const coming = fetch().then(
        (it) => {
          module = it;
        },
        () => '网络状态异常，请检查网络',
      );
      let stay = () => {};
      const enough = new Promise<string>((answer) => {
        stay = after(PATIENCE, () => answer('资源加载中，请稍后再试'));
      });
      const refusal = await Promise.race([coming, enough]);
      stay();
      if (refusal) tip(refusal);
    },
  };
  return <Name extends keyof Module>(
    name: Name,
    kind: Omit<WindowKind<Parameters<Module[Name]>>, 'make' | 'code'> = {},
  ): WindowKind<Parameters<Module[Name]>> => ({ ...kind, code, make: (...args) => module?.[name](...args) });
}
