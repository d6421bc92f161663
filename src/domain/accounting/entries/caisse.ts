import type { NatureCaisse } from "@/core/data/documents/caisse";
import { traduire } from "@/core/i18n/traduire";
import { preciser } from "@/core/settings/textes";
import { bilanSession } from "@/domain/till/bilanSession";
import { especesHorsTiroirs, estRemiseAuCoffre } from "@/domain/till/especesHorsTiroirs";
import type { Compte } from "../comptes";
import { compteDepense } from "../comptesDepenses";
import { datee, ecrire, type Fait } from "../ecriture";
import { SANS_FOURNISSEUR } from "../tiers";
import { achatsComptant } from "./receptions";

/** Account and wording of the cash movements of each nature; change only goes from one place to another. */
const NATURES: Readonly<Record<Exclude<NatureCaisse, "appoint">, readonly [Compte, string]>> = {
  apport: ["104", traduire("Apport du propriétaire")],
  achat: ["601", traduire("Achat payé en espèces")],
  depense: ["658", traduire("Dépense")],
  avance: ["421", traduire("Avance au personnel")],
  depot: ["521", traduire("Remise en banque")],
  consigne: ["4194", traduire("Consigne")],
  pourboire: ["4286", traduire("Pourboire")],
  caution: ["165", traduire("Caution")],
  remboursement: ["411", traduire("Remboursement au client")],
  autre: ["471", traduire("Autre mouvement")],
};

export const libelleNature = (nature: NatureCaisse): string =>
  nature === "appoint" ? traduire("Monnaie ajoutée") : NATURES[nature][1];

export const LIBELLE_FOND = traduire("Fond de caisse de départ");

export const libelleEcartCaisse = (ecart: number): string =>
  ecart < 0 ? traduire("Manquant de caisse à la clôture") : traduire("Excédent de caisse à la clôture");

/** Cash that entered the drawers or left them without a sale. */
export const mouvementsCaisse: Fait = function* (donnees, contexte) {
  // Those that paid a supplier are told with their payment.
  const regles = new Set(donnees.reglementsFournisseurs.map(({ mouvementCaisseId }) => mouvementCaisseId));
  const parts = achatsComptant(donnees, contexte);
  for (const mouvement of donnees.mouvementsCaisse) {
    const { _id, nature, sens, montant, motif, clientId } = mouvement;
    if (nature === "appoint" || estRemiseAuCoffre(mouvement) || regles.has(_id)) continue;
    const [connu, libelle] = NATURES[nature];
    const compte = nature === "depense" ? compteDepense(mouvement, contexte.tresorerie.comptes) : connu;
    yield* ecrire(
      { ...datee(mouvement, contexte), journal: "CA", libelle: motif ? preciser(libelle, motif) : libelle },
      [
        ["571", sens === "entree" ? montant : -montant],
        ["408", parts.get(_id) ?? 0, SANS_FOURNISSEUR],
      ],
      [compte, nature === "remboursement" ? clientId : undefined],
    );
  }
};

/** Cash counted more or less than the drawer should have held. */
export const ecartsCaisses: Fait = function* (donnees, contexte) {
  for (const session of donnees.sessions) {
    const bilan = bilanSession(donnees, session);
    const { fermeture, ecart = 0 } = bilan;
    if (!fermeture) continue;
    const libelle = libelleEcartCaisse(ecart);
    yield* ecrire(
      { ...datee(fermeture, contexte), journal: "CA", libelle },
      [["571", ecart]],
      [ecart < 0 ? "658" : "758"],
    );
  }
};

/** What the owner put into the drawers beyond the cash that stood outside of them. */
export const fondsCaisses: Fait = function* (donnees, contexte) {
  const { apports } = especesHorsTiroirs(donnees);
  for (const [source, montant] of apports) {
    const entete = { ...datee(source, contexte), id: `AN-${source._id}`, journal: "AN" } as const;
    yield* ecrire({ ...entete, libelle: LIBELLE_FOND }, [["571", montant]], ["104"]);
  }
};
