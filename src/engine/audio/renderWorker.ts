import type { Sounds } from './output.ts';
import { render } from './render.ts';

declare const self: DedicatedWorkerGlobalScope;

self.onmessage = ({ data }: MessageEvent<Sounds>) => {
  for (const rendered of render(data)) {
    self.postMessage(
      rendered,
      rendered.channels.map((channel) => channel.buffer),
    );
  }
  self.close();
};
