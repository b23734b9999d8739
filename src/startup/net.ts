import type { NetApi } from '../contracts/services.ts';

/** The place for reports and server requests. Nothing leaves the device, and no answer ever comes. */
export const Net: NetApi = {
  getResponse() {},
  updatePoint() {},
  errorReport() {},
};
