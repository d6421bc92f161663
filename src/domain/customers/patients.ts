import { comparerFrancais } from "@/core/data/documents/ordres";
import type { Ordonnance, TiersPayant } from "@/core/data/documents/ventes";
import { memoriserListes, trierParDate } from "@/core/data/listes";
import { cleNom, joindre } from "@/core/settings/textes";

/** What a field proposes for each name, as it was told last. */
function parNom<C>(dits: readonly (readonly [nom: string, detail: string, contenu: C])[]) {
  const derniers = new Map(
    dits.map(([nom, detail, contenu]) => [cleNom(nom), { id: nom, libelle: nom, detail, contenu }]),
  );
  return [...derniers.values()].sort((a, b) => comparerFrancais(a.libelle, b.libelle));
}

/** Who prescribed what the register holds. */
export const prescripteursConnus = memoriserListes(({ ordonnances }) =>
  parNom(trierParDate(ordonnances).map(({ prescripteur }) => [prescripteur, "", undefined])),
);

/** The patients of the register: a treatment that goes on brings them back every month. */
export const patientsConnus = memoriserListes(({ ordonnances }) =>
  parNom<Ordonnance>(
    trierParDate(ordonnances).map((ordonnance) => [
      ordonnance.patient.nom,
      ordonnance.patient.telephone ?? "",
      ordonnance,
    ]),
  ),
);

/** People whose insurer has paid a share, with the card that they showed last. */
export const assuresConnus = memoriserListes(({ paiements }) =>
  parNom<TiersPayant & { assureurId: string }>(
    paiements.flatMap(({ tiersPayant, clientId }) =>
      tiersPayant && clientId
        ? [
            [
              tiersPayant.assure,
              joindre(tiersPayant.carte, tiersPayant.employeur),
              { ...tiersPayant, assureurId: clientId },
            ] as const,
          ]
        : [],
    ),
  ),
);
