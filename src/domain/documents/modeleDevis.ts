/*
 * Turns a quote, saved or still being typed, into the content of an A4 proforma. The gross and net
 * sums are taken from the quote as given, while the tax share, the amount in words and each row's
 * amount are derived here. Optional parts such as the subject, payment, conditions and stamp are
 * added just when they have content, so that their keys are otherwise absent.
 */
import type { Produit } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { dateLongue } from "@/core/settings/fuseaux";
import { formaterMontantDevise } from "@/core/settings/montants";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { tarifMesure } from "@/domain/catalogue/mesures";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { partTva } from "@/domain/orders/contenuTicket";
import { arreteEnLettres } from "./arreteEnLettres";
import type { Devis, StatutDevis } from "./devis";
import {
  blocClient,
  blocEmetteur,
  colonnesDocument,
  type DocumentA4,
  habillageDocument,
  infoDate,
  instructionsPaiement,
  lignesArticles,
  lignesTotaux,
} from "./documentA4";

/** What a quote says on paper: also one that is still being typed. */
export type ContenuDevis = Pick<
  Devis,
  "numero" | "creeLe" | "valideJusquau" | "client" | "objet" | "lignes" | "remise" | "note" | "brut" | "net"
> & { statut?: StatutDevis };

interface PapierDevis {
  emetteur: Reglages;
  devis: ContenuDevis;
  /** Who made the quote. */
  vendeur: string;
  /** Tell what is sold by measure, as far as the catalogue still has it. */
  produits?: readonly Produit[];
}

const ACCEPTE = { texte: traduire("ACCEPTÉ"), ton: "succes" } as const;

/**
 * A status without an entry, such as "brouillon", gets no stamp. A sold quote shares the stamp of
 * an accepted one.
 */
const TAMPONS_DEVIS: Readonly<Partial<Record<StatutDevis, DocumentA4["tampon"]>>> = {
  accepte: ACCEPTE,
  vendu: ACCEPTE,
  refuse: { texte: traduire("REFUSÉ"), ton: "danger" },
  echu: { texte: traduire("EXPIRÉ"), ton: "neutre" },
};

/** The A4 quote that a client takes along. */
export function modeleDevis({ emetteur, devis, vendeur, produits = [] }: PapierDevis): DocumentA4 {
  // The rows are computed with montantLigne, but brut and net aren't added up again here, so
  // whoever builds the quote must keep them in step with its lines and discount.
  const { numero, creeLe, valideJusquau, client, objet, lignes, brut, remise = 0, net, note } = devis;
  const { fiscalite, documents, monnaie } = emetteur;
  // Rows and totals share this formatter, which keeps both in the establishment's currency.
  const montant = (somme: number) => formaterMontantDevise(somme, monnaie);
  const { taux } = fiscalite;
  // The net already includes the tax, so partTva splits it instead of adding to it: 800 at 10 % is
  // 727 plus 73. Without tax, lignesTotaux gets undefined.
  const tva = fiscalite.tva ? { taux, ...partTva(net, taux) } : undefined;
  const arrete = arreteEnLettres("devis", net, monnaie);
  const paiement = instructionsPaiement(documents);
  // A quote still being typed may have no status, which also leaves it without a stamp.
  const tampon = devis.statut && TAMPONS_DEVIS[devis.statut];
  // habillageDocument gets 1 here, where the establishment signs second, at index 1 of signatures;
  // keep the two in step when reordering them. A line whose product is no longer in produits is
  // still printed, with tarifMesure given undefined.
  return {
    nomFichier: traduire("Proforma {numero}", { numero }),
    emetteur: blocEmetteur(emetteur),
    ...habillageDocument(emetteur, 1),
    titre: traduire("FACTURE PROFORMA"),
    numero,
    infos: [
      infoDate(creeLe, emetteur),
      traduire("Valable jusqu’au {date}", { date: dateLongue(valideJusquau) }),
    ],
    client: blocClient(client, emetteur),
    ...(objet && { objet: traduire("Objet : {objet}", { objet }) }),
    colonnes: colonnesDocument(),
    lignes: lignesArticles(
      lignes.map((ligne) => ({
        ...ligne,
        montant: montantLigne(ligne),
        mesure: tarifMesure(indexerParId(produits).get(ligne.produitId ?? ""), ligne.prix),
      })),
      montant,
    ),
    totaux: lignesTotaux({ brut, remise, tva }, montant),
    ...(arrete && { arrete }),
    ...(paiement.length > 0 && { paiement }),
    ...(documents.conditions && { conditions: documents.conditions }),
    mentions: [
      note,
      traduire(
        "Devis établi par {vendeur}. Prix valables jusqu’à la date indiquée, sous réserve de disponibilité.",
        { vendeur },
      ),
    ]
      .filter(Boolean)
      .join("\n"),
    signatures: [
      traduire("Bon pour accord (date, cachet et signature du client)"),
      traduire("Pour {etablissement}", { etablissement: emetteur.nom }),
    ],
    ...(tampon && { tampon }),
  };
}
