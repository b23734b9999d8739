import { isOpen } from '../../core/features.ts';
import { resManager } from '../../core/resManager.ts';
import { Component } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import { AD, publish } from '../../singletons.ts';
import { loadingIndicator } from '../../ui/loadingIndicator.ts';
import { lockedPage } from '../../ui/lockedPage.ts';
import { updateMedal } from '../medals.ts';
import { Research } from './research.ts';

const BUNDLES = ['shared', 'growth'];

/** Shows the research page once it is unlocked and its pictures are loaded; until then, a placeholder. */
class ResearchPage extends Component {
  #content: Node | undefined;
  /** Whether the pictures were requested. False again if a download has failed, so that the next visit retries it. */
  #requested = false;

  protected override enable(): void {
    if (!this.#requested && isOpen('strengthening')) this.#load();
    if (!this.#content) this.#show(lockedPage('研究', 'icon/research', 'strengthening'));
    // No interstitial ad while the pictures are still loading.
    if (this.#content instanceof Research) AD.showInsert();
  }

  #load(): void {
    this.#requested = true;
    this.#show(loadingIndicator());
    let pending = BUNDLES.length;
    for (const name of BUNDLES) {
      resManager.loadRes(name, (bundle) => {
        if (!bundle) this.#requested = false;
        if (--pending === 0) this.#show(new Research());
      });
    }
  }

  #show(content: Node): void {
    this.#content?.destroy();
    this.#content = this.node.add(content);
  }
}

/** Creates the research page, where cannons are upgraded with gold and technologies with diamonds. */
export function researchPage(): Node {
  const page = new Node('researchPage');
  page.addComponent(new ResearchPage());
  publish('Research', { updateMedal });
  return page;
}
