import { type Bundle, loadBundle } from '../engine/bundles.ts';
import { after, type Cancel } from '../engine/clock.ts';
import { contentVersion } from '../engine/contentVersion.ts';
import { releaseOf } from '../host/pageCalls.ts';
import { settings } from '../settings.ts';
import { Net } from '../singletons.ts';
import { START_BUNDLES } from './startBundles.ts';

/** Loads asset bundles when a feature first needs them. Every request is answered, even if loading fails. */

type Callback = (bundle?: Bundle) => void;

/** Seconds after which a request is answered without its bundle. Loading continues, and the pictures appear later. */
const TIMEOUT = 5;
/** Seconds until a failed bundle is requested again. */
const RETRY_DELAY = 3;

/**
 * Loads a bundle. Each build has its own folder on the content server, so that pages that are still open keep finding
 * their files. The page around the game may name another release there; if that fails, the build's own folder is used.
 */
async function loadFromServer(name: string, progress?: (share: number) => void): Promise<Bundle> {
  const { contentServer } = settings;
  if (!contentServer || START_BUNDLES.includes(name)) return loadBundle(name, `bundles/${name}/`, progress);
  const folderOf = (release: string) => `${contentServer.replace(/\/?$/, '/')}${release}/${name}/`;
  const named = releaseOf(name);
  if (named) {
    try {
      return await loadBundle(name, folderOf(named.release), progress, named.version);
    } catch (error) {
      console.warn(`Could not load "${name}" from ${named.release}; trying this build's own:`, messageOf(error));
    }
  }
  return loadBundle(name, folderOf(contentVersion), progress);
}

const bundles: Record<string, Bundle | undefined> = {};
const loading: Record<string, Promise<Bundle | undefined> | undefined> = {};
/** Timers that retry failed bundles. */
const retries: Record<string, Cancel> = {};
/** Bundles that have timed out once. Further requests for them are answered at once. */
const timedOut = new Set<string>();

const messageOf = (error: unknown): unknown => (error instanceof Error ? error.message : error);

/** Reports how loading the pets' pictures went, in builds with test values only. */
function reportPets(name: string, text: string): void {
  if (name === 'pets' && settings.test) Net?.errorReport('petRes', text);
}

async function fetchBundle(name: string, progress?: (share: number) => void): Promise<Bundle | undefined> {
  try {
    const bundle = await loadFromServer(name, progress);
    bundles[name] = bundle;
    reportPets(name, 'bundle in success');
    return bundle;
  } catch (error) {
    console.warn(`Could not load the bundle "${name}"; will retry:`, messageOf(error));
    reportPets(name, `loadSubpackage pet fail 1 : ${messageOf(error)}`);
    retries[name]?.();
    retries[name] = after(RETRY_DELAY, () => void bundle(name));
    return undefined;
  }
}

/** Returns the bundle, or undefined if it can't be loaded now. Then it is requested again until it arrives. */
function bundle(name: string, progress?: (share: number) => void): Promise<Bundle | undefined> {
  if (bundles[name]) return Promise.resolve(bundles[name]);
  loading[name] ??= fetchBundle(name, progress).finally(() => {
    loading[name] = undefined;
  });
  return loading[name];
}

/** Calls back exactly once: with the bundle, or with nothing after a failure or a timeout. */
function loadRes(name: string, done: Callback = () => {}): void {
  if (bundles[name]) {
    done(bundles[name]);
    return;
  }
  const request = bundle(name);
  if (timedOut.has(name)) {
    done();
    return;
  }
  let isWaiting = true;
  const finish: Callback = (loaded) => {
    if (!isWaiting) return;
    isWaiting = false;
    cancelTimeout();
    done(loaded);
  };
  const cancelTimeout = after(TIMEOUT, () => {
    timedOut.add(name);
    finish();
  });
  void request.then(finish);
}

const loaderOf =
  (name: string) =>
  (done?: Callback): void =>
    loadRes(name, done);

export const resManager = {
  bundles,
  bundle,
  loadRes,
  loadRes_vipTip: loaderOf('shared'),
  loadRes_storeForPay: loaderOf('store'),
  loadRes_stone: loaderOf('growth'),
  loadRes_Research: loaderOf('growth'),
  loadRes_pet: loaderOf('pets'),
  loadRes_zhanbu: loaderOf('modes'),
  loadRes_zhanling: loaderOf('modes'),
  loadRes_tiaozhan: loaderOf('modes'),
  loadRes_pvp: loaderOf('matches'),
};
