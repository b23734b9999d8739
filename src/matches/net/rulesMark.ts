declare const __RULES_MARK__: string | undefined;

/** Made from all that a match comes out by: two phones that differ in it would each see a battle of its own. */
export const rulesMark = typeof __RULES_MARK__ === 'undefined' ? undefined : __RULES_MARK__;
