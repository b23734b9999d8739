/** Node can only load this build of the packer; the package has no types for it. */
declare module 'maxrects-packer/dist/maxrects-packer.mjs' {
  export * from 'maxrects-packer';
}
