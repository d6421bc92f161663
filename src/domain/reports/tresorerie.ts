import type { Jour } from "@/core/data/documents/formes";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import { creeEntre, memoriserListes, sommeDe, sommeMontants, sommesPar } from "@/core/data/listes";
import { valeurLe } from "@/core/settings/valeursDatees";
import { creancesClients } from "@/domain/payments/dettes";
import { bilanSession, libelleMouvementCaisse, sessionsOuvertes } from "@/domain/till/bilanSession";
import { totauxParMode } from "@/domain/till/soldes";

/** What clients owe on the day `aujourdhui`, as a selector of the store. */
export const creancesCourantes = memoriserListes(creancesClients);

/** Cash expected in the tills that are open, whatever their day. */
export const tiroirsOuverts = memoriserListes((donnees) => {
  const ouvertes = sessionsOuvertes(donnees);
  return {
    nombre: ouvertes.length,
    especes: sommeDe(ouvertes, (session) => bilanSession(donnees, session).attendues),
  };
});

/**
 * Money received on a business day, [debut, fin[, by mode under the fees of that day, what of it paid tabs or came in
 * advance, what was refunded of the sales, and the cash that left the tills by category, largest first.
 */
export const argentDuJour = memoriserListes(
  (
    donnees,
    { jour, debut, fin }: { jour: Jour; debut: string; fin: string },
    tresorerie: ReglagesTresorerie,
  ) => {
    const frais = valeurLe(tresorerie.frais ?? {}, jour);
    const duJour = creeEntre(debut, fin);
    const sorties = sommesPar(
      donnees.mouvementsCaisse.filter(duJour).filter(({ sens }) => sens === "sortie"),
      libelleMouvementCaisse,
      ({ montant }) => montant,
    );
    const reglements = donnees.reglements.filter(duJour);
    const rendus = donnees.retours.filter(({ mode }) => mode !== "avoir").filter(duJour);
    return {
      frais,
      modes: totauxParMode(
        { paiements: donnees.paiements.filter(duJour), reglements },
        { ...tresorerie, frais },
      ),
      reglements: sommeMontants(reglements),
      rembourse: sommeMontants(rendus),
      sorties: Array.from(sorties, ([categorie, montant]) => ({ categorie, montant })).sort(
        (a, b) => b.montant - a.montant,
      ),
    };
  },
);

export type ArgentDuJour = ReturnType<typeof argentDuJour>;
