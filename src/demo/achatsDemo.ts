/** What suppliers deliver, bill and take back, and what is on order. */
import type { Fournisseur } from "@/core/data/documents/catalogue";
import type {
  Bon,
  EnvoiBon,
  FactureFournisseur,
  LigneMouvement,
  Mouvement,
  ReglementFournisseur,
} from "@/core/data/documents/stock";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexer, sommeDe } from "@/core/data/listes";
import { formaterMontant } from "@/core/settings/formats";
import { decalerJour } from "@/core/settings/jours";
import { joindre } from "@/core/settings/textes";
import type { Chronique } from "./chronique";

/** Minute of the UTC day at which suppliers deliver. */
export const MINUTE_LIVRAISON = 425;

export function receptionner(
  chronique: Chronique,
  le: string,
  lignes: LigneMouvement[],
  fournisseur: Fournisseur | undefined,
) {
  const parId = chronique.gerant;
  const cle = chronique.cle();
  const numero = `BL-${String(Date.parse(le) / 60_000).slice(-5)}`;
  const reception = chronique.noter<Mouvement>("mouvement", cle, le, {
    nature: "reception",
    lignes,
    fournisseur: fournisseur?.nom,
    reference: fournisseur && numero,
    note: fournisseur ? undefined : "Stock initial",
    parId,
  });
  const n = lignes.length;
  const articles = `${n} article${n > 1 ? "s" : ""}`;
  chronique.journal(le, parId, "stock.reception", joindre(articles, fournisseur?.nom));
  if (!fournisseur) return;
  const montant = Math.round(sommeDe(lignes, ({ quantite, cout = 0 }) => quantite * cout));
  const { nom, delaiPaiement } = fournisseur;
  const date = le.slice(0, 10);
  chronique.noter<FactureFournisseur>("facture_fournisseur", cle, chronique.apres(le, 300), {
    fournisseur: nom,
    date,
    montant,
    numero: numero.replace("BL", "FA"),
    echeance: delaiPaiement ? decalerJour(date, delaiPaiement) : undefined,
    receptionId: reception._id,
    parId,
  });
  const paye = chronique.apres(le, (delaiPaiement ?? 0) * 86_400 + 900);
  if (Date.parse(paye) > chronique.maintenant) return;
  chronique.noter<ReglementFournisseur>("reglement_fournisseur", cle, paye, {
    fournisseur: nom,
    montant,
    mode: montant > 300_000 ? "banque" : "momo",
    reference: numero.replace("BL", montant > 300_000 ? "VIR" : "MP"),
    parId,
  });
  chronique.journal(paye, parId, "achat.reglement", `${nom} · ${formaterMontant(montant)}`);
}

/** The supplier takes back the empty bottles that sales have left since the last time. */
export function rendreVides(chronique: Chronique, jour: number, depuis: string) {
  const { stocks, fournisseurs } = chronique.catalogue;
  const le = chronique.instant(jour, MINUTE_LIVRAISON + 20);
  const lignes = stocks.flatMap(({ article: { _id: articleId, consigne } }) => {
    if (!consigne) return [];
    const pleines = new Set(
      stocks.filter((s) => s.article.emballageId === articleId).map((s) => s.article._id),
    );
    const vides = chronique.documents.flatMap((document) =>
      document.type === "ligne" && document.creeLe >= depuis && document.creeLe < le
        ? ((document as Ligne).conso ?? []).filter((conso) => pleines.has(conso.articleId))
        : [],
    );
    const quantite = Math.floor(sommeDe(vides, (conso) => conso.quantite) / 12) * 12;
    return quantite ? [{ articleId, quantite }] : [];
  });
  if (!lignes.length) return;
  const parId = chronique.gerant;
  const fournisseur = fournisseurs[0]?.nom;
  chronique.noter<Mouvement>("mouvement", chronique.cle(), le, {
    nature: "rendu",
    lignes,
    fournisseur,
    parId,
  });
  chronique.journal(le, parId, "stock.rendu", `${sommeDe(lignes, (l) => l.quantite)} vides · ${fournisseur}`);
}

/** What runs low is on order: one order sent, one still being written. */
export function commanderFournisseur(chronique: Chronique) {
  const { stocks, fournisseurs } = chronique.catalogue;
  const bas = stocks.filter(({ article, reste }) => reste <= article.seuil && !article.consigne);
  const parFournisseur = indexer(bas, ({ article }) => article.fournisseurId);
  const commandes = fournisseurs.filter(({ _id }) => parFournisseur.has(_id)).slice(0, 2);
  for (const [i, { _id: fournisseurId, nom: fournisseur, telephone, delai }] of commandes.entries()) {
    const le = chronique.instant(1, 560 + i * 45);
    const cle = chronique.cle();
    const numero = `BC-${le.slice(2, 10).replaceAll("-", "")}-${i ? "7C2E" : "A41B"}`;
    const bon = chronique.noter<Bon>("bon", cle, le, {
      fournisseurId,
      fournisseur,
      telephone,
      lignes: (parFournisseur.get(fournisseurId) ?? []).map(({ article }) => ({
        articleId: article._id,
        quantite: (article.conditionnement?.quantite ?? 6) * 2,
        cout: article.cout,
      })),
      livraison: chronique.jour(i ? -delai - 1 : -delai),
      numero,
      brouillon: true,
      parId: chronique.gerant,
    });
    chronique.journal(le, chronique.gerant, "stock.commande", `${numero} · ${fournisseur}`);
    if (i) continue;
    const envoi = chronique.apres(le, 120);
    chronique.noter<EnvoiBon>("bon_envoi", bon._id, envoi, {
      bonId: bon._id,
      canal: "whatsapp",
      parId: chronique.gerant,
    });
    chronique.journal(envoi, chronique.gerant, "stock.commande_envoyee", numero);
  }
}
