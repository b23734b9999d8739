import type { WindowKind } from '../../contracts/windows.ts';
import { tip } from '../../core/tip.ts';
import { after } from '../../engine/clock.ts';
import { host } from '../../host/index.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';

const blameNetwork = () => tip('网络状态异常，请检查网络');

/** Browsers remember code that failed: who asks again in vain is helped only by a new page. */
async function offerRestart(): Promise<void> {
  if (!(await host.canRestart())) return blameNetwork();
  Main.open('yesOrNo', {
    title: '提示',
    text: '内容加载失败\n重新载入游戏再试一次？',
    yes: '重新载入',
    onYes() {
      if (PlayerInfo.saveNow()) host.restart();
      else tip('进度暂时无法保存，请稍后再试');
    },
  });
}

type Makers = Record<string, (...args: never[]) => GameWindow | undefined>;

/** Nobody is kept longer from playing on, in seconds; code that comes later is there for the next tap. */
const PATIENCE = 5;

/** Describes windows whose code comes when the first of them opens: nobody waits for it at the start. */
export function distant<Module extends Makers>(fetch: () => Promise<Module>) {
  let module: Module | undefined;
  let failures = 0;
  /** Never fails: whoever misses the code sees that it isn't there. */
  const get = async () => {
    try {
      module ??= await fetch();
    } catch {
      failures++;
    }
  };
  const code = {
    get there() {
      return module !== undefined;
    },
    async load() {
      let stay = () => {};
      const enough = new Promise<void>((answer) => {
        stay = after(PATIENCE, answer);
      });
      const before = failures;
      await Promise.race([get(), enough]);
      stay();
      if (module) return;
      if (failures === before) tip('资源加载中，请稍后再试');
      else if (failures > 1) void offerRestart();
      else blameNetwork();
    },
  };
  const describe = <Name extends keyof Module>(
    name: Name,
    kind: Omit<WindowKind<Parameters<Module[Name]>>, 'make' | 'code'> = {},
  ): WindowKind<Parameters<Module[Name]>> => ({ ...kind, code, make: (...args) => module?.[name](...args) });
  /** For rooms that many open soon: it comes before anybody asks. */
  return Object.assign(describe, { fetch: get });
}
