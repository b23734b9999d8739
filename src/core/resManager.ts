import { type Bundle, loadBundle } from '../engine/bundles.ts';
import { after, type Cancel } from '../engine/clock.ts';
import { contentMark } from '../engine/contentMark.ts';
import { releaseOf } from '../host/pageCalls.ts';
import { settings } from '../settings.ts';
import { Net } from '../singletons.ts';
import { START_BUNDLES } from './startBundles.ts';

/** Loads the bundles of features when they are first needed. Every request is answered, also after a failure. */

type Answer = (bundle?: Bundle) => void;

/** Nobody waits longer for an answer; a bundle that comes later is kept all the same, and shown where it is missing. */
const PATIENCE = 5;
/** Seconds until what could not be had is asked for again. */
const AGAIN = 3;

/**
 * Each build has a folder of its own on the content server: old pages keep finding what belongs to them. The page may name
 * another release there; what that hasn't got comes from the build's own.
 */
async function load(name: string, progress?: (share: number) => void): Promise<Bundle> {
  const { contentServer } = settings;
  if (!contentServer || START_BUNDLES.includes(name)) return loadBundle(name, `bundles/${name}/`, progress);
  const folderOf = (release: string) => `${contentServer.replace(/\/?$/, '/')}${release}/${name}/`;
  const named = releaseOf(name);
  if (named) {
    try {
      return await loadBundle(name, folderOf(named.release), progress, named.version);
    } catch (error) {
      console.warn(`release ${named.release} fail`, error instanceof Error ? error.message : error);
    }
  }
  return loadBundle(name, folderOf(contentMark), progress);
}

const bundles: Record<string, Bundle | undefined> = {};
const running: Record<string, Promise<Bundle | undefined> | undefined> = {};
const lost: Record<string, Cancel> = {};
/** Somebody has waited for them long enough: nobody waits again. */
const late = new Set<string>();

/** How the pets' pictures travel, from phones with the test account: nobody else's are told. */
function tellPets(name: string, text: string): void {
  if (name === 'pets' && settings.test) Net?.errorReport('petRes', text);
}

async function fetchBundle(name: string, progress?: (share: number) => void): Promise<Bundle | undefined> {
  try {
    const bundle = await load(name, progress);
    bundles[name] = bundle;
    tellPets(name, 'bundle in success');
    return bundle;
  } catch (error) {
    const why = error instanceof Error ? error.message : error;
    console.warn(`bundle ${name} fail`, why);
    tellPets(name, `loadSubpackage pet fail 1 : ${why}`);
    lost[name]?.();
    lost[name] = after(AGAIN, () => void bundle(name));
    return undefined;
  }
}

/** The bundle, or nothing when it can't be had now: it is asked for until it comes. */
function bundle(name: string, progress?: (share: number) => void): Promise<Bundle | undefined> {
  if (bundles[name]) return Promise.resolve(bundles[name]);
  running[name] ??= fetchBundle(name, progress).finally(() => {
    running[name] = undefined;
  });
  return running[name];
}

/** Answers once: with the bundle, or with nothing after a failure or five seconds. */
function loadRes(name: string, answer: Answer = () => {}): void {
  if (bundles[name]) {
    answer(bundles[name]);
    return;
  }
  const coming = bundle(name);
  if (late.has(name)) {
    answer();
    return;
  }
  let open = true;
  const once: Answer = (it) => {
    if (!open) return;
    open = false;
    cancel();
    answer(it);
  };
  const cancel = after(PATIENCE, () => {
    late.add(name);
    once();
  });
  void coming.then(once);
}

const loader =
  (name: string) =>
  (answer?: Answer): void =>
    loadRes(name, answer);

export const resManager = {
  bundles,
  bundle,
  loadRes,
  loadRes_vipTip: loader('shared'),
  loadRes_storeForPay: loader('store'),
  loadRes_stone: loader('growth'),
  loadRes_Research: loader('growth'),
  loadRes_pet: loader('pets'),
  loadRes_zhanbu: loader('modes'),
  loadRes_zhanling: loader('modes'),
  loadRes_tiaozhan: loader('modes'),
  loadRes_pvp: loader('matches'),
};
