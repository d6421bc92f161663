import { grouper, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { comparerTextes } from "@/core/settings/textes";
import { nomActuel } from "@/domain/catalogue/nomFournisseur";
import { type FactureDue, facturesDues } from "@/domain/purchasing/facturesDues";
import { retoursFournisseurs } from "@/domain/purchasing/retoursFournisseurs";
import { argentDe, datee, ecrire, type Fait } from "../ecriture";
import { fournisseursComptables, SANS_FOURNISSEUR } from "../tiers";
import { achatsComptant, type Livraison, livraisons } from "./livraisons";

/** Goods of which nobody knows the supplier, as far as no money left for them. */
export const achatsSansFournisseur: Fait = function* (donnees, contexte) {
  const parts = achatsComptant(donnees, contexte);
  for (const { mouvement, fournisseur } of livraisons(donnees, contexte)) {
    if (fournisseur) continue;
    const libelle = traduire("Marchandises reçues sans fournisseur, pas encore payées");
    yield* ecrire(
      { ...datee(mouvement, contexte), journal: "AC", piece: mouvement.reference, libelle },
      [["601", parts.get(mouvement._id) ?? 0]],
      ["408", SANS_FOURNISSEUR],
    );
  }
};

interface Etape {
  jour: string;
  tiers: string;
  livraison?: Livraison;
  due?: FactureDue;
}

/**
 * Goods are bought on the day that they come. What is owed for them waits for its invoice, which then adds only what it
 * asks beyond; an invoice that comes first covers the next deliveries.
 */
export const achats: Fait = function* (donnees, contexte) {
  const { de, noms } = fournisseursComptables(donnees, contexte.aujourdhui);
  const etapes: Etape[] = [
    ...livraisons(donnees, contexte)
      .filter(({ fournisseur }) => fournisseur)
      .map((livraison) => ({ jour: livraison.jour, tiers: de(livraison.fournisseur), livraison })),
    ...facturesDues(donnees).map((due) => ({
      jour: due.facture.date,
      due,
      tiers: de(nomActuel(donnees.fournisseurs, due.facture)),
    })),
  ];
  for (const [tiers, siennes] of grouper(etapes, (etape) => etape.tiers)) {
    const fournisseur = noms.get(tiers) ?? tiers;
    const enAttente = new Map<string, number>();
    const facturees = new Set<string>();
    let [attendu, avance] = [0, 0];
    for (const { livraison, due } of siennes.sort((a, b) => comparerTextes(a.jour, b.jour))) {
      if (livraison) {
        const { mouvement, valeur } = livraison;
        const couvert = facturees.has(mouvement._id) ? valeur : Math.min(avance, valeur);
        avance -= facturees.has(mouvement._id) ? 0 : couvert;
        attendu += valeur - couvert;
        enAttente.set(mouvement._id, valeur - couvert);
        const libelle = livraison.facturee
          ? traduire("Livraison de {fournisseur}", { fournisseur })
          : traduire("Livraison sans facture : {fournisseur}", { fournisseur });
        const entete = { ...datee(mouvement, contexte), journal: "AC", libelle } as const;
        yield* ecrire({ ...entete, piece: mouvement.reference }, [["601", valeur - couvert]], ["408", tiers]);
      } else if (due) {
        const { _id: id, creeLe, montant, date, numero: piece } = due.facture;
        const livrees = [...due.receptions];
        const couvert = Math.min(
          attendu,
          livrees.length ? sommeDe(livrees, (receptionId) => enAttente.get(receptionId) ?? 0) : montant,
        );
        attendu -= couvert;
        for (const receptionId of livrees) {
          facturees.add(receptionId);
          // A second invoice for it asks for more, whatever else is awaited.
          enAttente.delete(receptionId);
        }
        if (!livrees.length) avance += montant - couvert;
        const le = contexte.jourDe(creeLe) === date ? creeLe : `${date}T12:00:00.000Z`;
        const libelle = traduire("Facture {fournisseur}", { fournisseur });
        yield* ecrire(
          { id, date, le, journal: "AC", piece, libelle },
          [
            ["408", couvert, tiers],
            ["401", -montant, tiers],
          ],
          ["601"],
        );
      }
    }
  }
};

/** What suppliers were paid, and what they credit for goods sent back. */
export const paiementsFournisseurs: Fait = function* (donnees, contexte) {
  const { de, noms } = fournisseursComptables(donnees, contexte.aujourdhui);
  const nommer = (nom: string) => ({ tiers: de(nom), fournisseur: noms.get(de(nom)) ?? nom });
  for (const { mouvement, avoir, fournisseur: nom } of retoursFournisseurs(donnees)) {
    const { tiers, fournisseur } = nommer(nom);
    const libelle = traduire("Avoir de {fournisseur} sur un retour", { fournisseur });
    const entete = { ...datee(mouvement, contexte), journal: "AC", libelle } as const;
    yield* ecrire({ ...entete, piece: mouvement.reference }, [["401", avoir, tiers]], ["601"]);
  }
  for (const reglement of donnees.reglementsFournisseurs) {
    const { tiers, fournisseur } = nommer(nomActuel(donnees.fournisseurs, reglement));
    const [compte, journal] = argentDe(reglement.mode);
    const libelle = traduire("Règlement {fournisseur}", { fournisseur });
    const entete = { ...datee(reglement, contexte), journal, libelle };
    yield* ecrire({ ...entete, piece: reglement.reference }, [["401", reglement.montant, tiers]], [compte]);
  }
};

/** Goods that other establishments sent here, or got from here. */
export const transferts: Fait = function* (donnees, contexte) {
  for (const mouvement of donnees.mouvements) {
    const { nature, lignes, etablissement, reference: piece } = mouvement;
    if (!etablissement || (nature !== "envoi" && nature !== "arrivee")) continue;
    const valeur = sommeDe(lignes, ({ articleId, quantite, cout = contexte.cout(articleId) }) =>
      Math.round(quantite * cout),
    );
    const libelle =
      nature === "envoi"
        ? traduire("Marchandises envoyées à {etablissement}", { etablissement: etablissement.nom })
        : traduire("Marchandises reçues de {etablissement}", { etablissement: etablissement.nom });
    yield* ecrire(
      { ...datee(mouvement, contexte), journal: "OD", piece, libelle },
      [["601", nature === "envoi" ? -valeur : valeur]],
      ["181", etablissement.nom],
    );
  }
};
