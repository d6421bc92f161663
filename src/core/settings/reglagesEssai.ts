import type { ParametresEtablissement } from "@/core/data/documents/parametres";
import { donneesLocales } from "@/core/data/donneesLocales";

/** For tests: gives the establishment these settings, or takes them all away. */
export const reglerEssai = (parametres?: ParametresEtablissement): void =>
  donneesLocales.setState({
    parametres: parametres
      ? [
          {
            ...parametres,
            _id: "parametres:etablissement",
            type: "parametres",
            creeLe: "2024-01-01T00:00:00.000Z",
          },
        ]
      : [],
  });
