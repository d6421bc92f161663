import { writeFileSync } from "node:fs";
import type { Reporter, SerializedError, TestCase, TestModule } from "vitest/node";

export interface BilanEssais {
  reussis: number;
  /** With their first error each. */
  rates: string[];
  /** Passed at the second try only: a race to look into, in the test or in the code. */
  hesitants: string[];
}

const nommer = (essai: TestCase) => `${essai.module.relativeModuleId} > ${essai.fullName}`;
const decrire = (nom: string, erreur?: Pick<SerializedError, "message">) =>
  `${nom}: ${erreur?.message.split("\n", 3).join(" ") ?? "no message"}`;

/** Leaves what the end of a long output has to repeat in the file that MAVEK_BILAN names. */
export default class Bilan implements Reporter {
  onTestRunEnd(modules: readonly TestModule[], erreurs: readonly SerializedError[]) {
    const bilan: BilanEssais = { reussis: 0, rates: [], hesitants: [] };
    for (const module of modules) {
      for (const erreur of module.errors()) bilan.rates.push(decrire(module.relativeModuleId, erreur));
      for (const essai of module.children.allTests()) {
        const { state, errors } = essai.result();
        if (state === "failed") bilan.rates.push(decrire(nommer(essai), errors[0]));
        if (state === "passed") bilan.reussis++;
        if (essai.diagnostic()?.flaky) bilan.hesitants.push(decrire(nommer(essai), errors?.[0]));
      }
    }
    for (const erreur of erreurs) bilan.rates.push(decrire("outside any test", erreur));
    if (process.env.MAVEK_BILAN) writeFileSync(process.env.MAVEK_BILAN, JSON.stringify(bilan));
  }
}
