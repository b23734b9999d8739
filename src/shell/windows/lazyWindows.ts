import type { WindowKind } from '../../contracts/windows.ts';
import { tip } from '../../core/tip.ts';
import { after } from '../../engine/clock.ts';
import { host } from '../../host/index.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';

const showNetworkError = () => tip('网络状态异常，请检查网络');

/** Offers to reload the page. Browsers remember a module that failed to load, so another attempt would fail as well. */
async function offerRestart(): Promise<void> {
  if (!(await host.canRestart())) return showNetworkError();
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

/** Timeout for loading a window's code, in seconds. Code that arrives later is used for the next tap. */
const TIMEOUT = 5;

/** Describes lazy-loaded windows. Their code is loaded when the first of them opens, which keeps the start fast. */
export function lazyWindows<Module extends Makers>(importModule: () => Promise<Module>) {
  let module: Module | undefined;
  let failures = 0;
  /** Loads the code. It never rejects: `module` stays undefined after a failure. */
  const loadModule = async () => {
    try {
      module ??= await importModule();
    } catch {
      failures++;
    }
  };
  const code = {
    get isLoaded() {
      return module !== undefined;
    },
    async load() {
      const failuresBefore = failures;
      let cancelTimeout = () => {};
      const timeout = new Promise<void>((resolve) => {
        cancelTimeout = after(TIMEOUT, resolve);
      });
      await Promise.race([loadModule(), timeout]);
      cancelTimeout();
      if (module) return;
      if (failures === failuresBefore) tip('资源加载中，请稍后再试');
      else if (failures > 1) void offerRestart();
      else showNetworkError();
    },
  };
  const describe = <Name extends keyof Module>(
    name: Name,
    kind: Omit<WindowKind<Parameters<Module[Name]>>, 'make' | 'code'> = {},
  ): WindowKind<Parameters<Module[Name]>> => ({ ...kind, code, make: (...args) => module?.[name](...args) });
  /** `fetch` loads the code in advance, for features that many players open soon. */
  return Object.assign(describe, { fetch: loadModule });
}
