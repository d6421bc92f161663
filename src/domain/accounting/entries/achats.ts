import { grouper, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { comparerTextes } from "@/core/settings/textes";
import { nomActuel } from "@/domain/catalogue/nomFournisseur";
import { type FactureDue, facturesDues } from "@/domain/purchasing/facturesDues";
import { retoursFournisseurs } from "@/domain/purchasing/retoursFournisseurs";
import { FAITS_ARGENT } from "@/domain/till/faitsArgent";
import { argentPasse, datee, ecrire, type Fait } from "../ecriture";
import { fournisseursComptables, SANS_FOURNISSEUR } from "../tiers";
import { achatsComptant, type ReceptionComptable, receptionsComptables } from "./receptions";

/** Goods of which nobody knows the supplier, as far as no money left for them. */
export const achatsSansFournisseur: Fait = function* (donnees, contexte) {
  const parts = achatsComptant(donnees, contexte);
  for (const { mouvement, fournisseur } of receptionsComptables(donnees, contexte)) {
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
  reception?: ReceptionComptable;
  due?: FactureDue;
}

/** What an invoice asks beyond the goods, as far as their packaging explains it: a deposit is no purchase. */
const partConsigne = (reste: number, consigne: number): number =>
  consigne > 0 ? Math.min(consigne, Math.max(0, reste)) : Math.max(consigne, Math.min(0, reste));

/** Deliveries of one supplier that wait for their invoice, and invoices that came before the goods. */
function suivreFournisseur() {
  const enAttente = new Map<string, number>();
  const facturees = new Set<string>();
  let [attendu, avance] = [0, 0];
  return {
    /** What goods that come are owed, beyond the invoices that were there first. */
    recevoir({ mouvement: { _id }, valeur }: ReceptionComptable): number {
      const facturee = facturees.has(_id);
      const couvert = facturee ? valeur : Math.min(avance, valeur);
      if (!facturee) avance -= couvert;
      const du = valeur - couvert;
      attendu += du;
      enAttente.set(_id, du);
      return du;
    },
    /** The part of an invoice that deliveries had told already. */
    facturer({ facture: { montant }, receptions }: FactureDue): number {
      const recues = [...receptions];
      const annonce = recues.length ? sommeDe(recues, (id) => enAttente.get(id) ?? 0) : montant;
      const couvert = Math.min(attendu, annonce);
      attendu -= couvert;
      if (!recues.length) avance += montant - couvert;
      for (const id of recues) {
        facturees.add(id);
        // A second invoice for it asks for more, whatever else is awaited.
        enAttente.delete(id);
      }
      return couvert;
    },
  };
}

/**
 * Goods are bought on the day that they come. What is owed for them waits for its invoice, which then adds only what it
 * asks beyond; an invoice that comes first covers the next deliveries.
 */
export const achats: Fait = function* (donnees, contexte) {
  const { de, noms } = fournisseursComptables(donnees, contexte.aujourdhui);
  const etapes: Etape[] = [
    ...receptionsComptables(donnees, contexte)
      .filter(({ fournisseur }) => fournisseur)
      .map((reception) => ({ jour: reception.jour, tiers: de(reception.fournisseur), reception })),
    ...facturesDues(donnees).map((due) => ({
      jour: due.facture.date,
      due,
      tiers: de(nomActuel(donnees.fournisseurs, due.facture)),
    })),
  ];
  const consignes = new Map(donnees.mouvements.map(({ _id, consigne = 0 }) => [_id, consigne]));
  for (const [tiers, siennes] of grouper(etapes, (etape) => etape.tiers)) {
    const fournisseur = noms.get(tiers) ?? tiers;
    const suivi = suivreFournisseur();
    for (const { reception, due } of siennes.sort((a, b) => comparerTextes(a.jour, b.jour))) {
      if (reception) {
        const { mouvement, facturee } = reception;
        const libelle = facturee
          ? traduire("Livraison de {fournisseur}", { fournisseur })
          : traduire("Livraison sans facture : {fournisseur}", { fournisseur });
        yield* ecrire(
          { ...datee(mouvement, contexte), journal: "AC", piece: mouvement.reference, libelle },
          [["601", suivi.recevoir(reception)]],
          ["408", tiers],
        );
      }
      if (due) {
        const { _id: id, creeLe, montant, date, numero: piece } = due.facture;
        const le = contexte.jourDe(creeLe) === date ? creeLe : `${date}T12:00:00.000Z`;
        const libelle = traduire("Facture {fournisseur}", { fournisseur });
        const couvert = suivi.facturer(due);
        const consigne = sommeDe([...due.receptions], (recue) => consignes.get(recue) ?? 0);
        for (const recue of due.receptions) consignes.delete(recue);
        yield* ecrire(
          { id, date, le, journal: "AC", piece, libelle },
          [
            ["408", couvert, tiers],
            // Under the supplier's name: it makes up for nothing that clients are to get back.
            ["4194", partConsigne(montant - couvert, consigne), tiers],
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
  for (const fait of FAITS_ARGENT.fournisseurs(donnees, contexte)) {
    const { id, source } = fait;
    const { tiers, fournisseur } = nommer(nomActuel(donnees.fournisseurs, source));
    const { postes, ...entete } = argentPasse([fait]);
    const libelle = traduire("Règlement {fournisseur}", { fournisseur });
    yield* ecrire({ ...entete, id, piece: source.reference, libelle }, postes, ["401", tiers]);
  }
};

/** Goods that other establishments sent here, or got from here. */
export const transferts: Fait = function* (donnees, contexte) {
  for (const mouvement of donnees.mouvements) {
    const { creeLe, nature, lignes, etablissement, reference: piece } = mouvement;
    if (!etablissement || (nature !== "envoi" && nature !== "arrivee")) continue;
    const valeur = sommeDe(lignes, ({ articleId, quantite, cout = contexte.cout(articleId, creeLe) }) =>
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
