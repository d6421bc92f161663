/*
 * Turns a closing report into the sections that the screen draws, each with a title, lines and,
 * for some, sums below them. The amounts come from the report; what is added here is wording,
 * order, a few signs and small totals. `sectionEncaissements` and `sectionMobile` are built on
 * their own and change with `mensuel`, while `sectionsRapport` gathers the other builders and
 * moves empty sections to the end. Builders that return an array can leave their section out;
 * those that return a single section keep it and supply a text for when it is empty.
 */
import {
  ArrowDownToLine,
  Ban,
  CreditCard,
  Gift,
  HandCoins,
  NotebookPen,
  PackageMinus,
  ReceiptText,
  Smartphone,
  Wallet,
  WalletMinimal,
} from "lucide-react";
import { sommeDe, sommesPar } from "@/core/data/listes";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { dateCourteCloture } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { type CanalMobile, LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { LIBELLES_REDUCTIONS, type MouvementMobile } from "@/domain/reports/lignesRapport";
import type { RapportCloture } from "@/domain/reports/rapportCloture";
import { MOTIFS_PERTE, quantiteAvecUnite } from "@/domain/stock/unites";
import { estVide, type LigneRapport, type SectionRapport } from "./CarteRapport";

/**
 * Typed as a full record, so a new mobile channel doesn't compile until it has a colour here.
 * Payment lines and operator sums share these colours.
 */
const COULEURS_OPERATEURS: Readonly<Record<CanalMobile, string>> = {
  mtn: "#FFCC00",
  orange: "#FF7900",
  momo: "#98A2B3",
};

/**
 * A plain sale adds no words to the title of its payment. The labels are translated once, as the
 * module loads, and keep that text afterwards.
 */
const NATURES_MOBILE: Readonly<Record<MouvementMobile["nature"], string>> = {
  vente: "",
  reglement: traduire("ardoise réglée"),
  avance: traduire("carte ou acompte"),
  remboursement: traduire("remboursé"),
};

/**
 * Any nature other than `acompte` is told as a card that was loaded, so a new kind of advance
 * needs its own case here.
 */
export const libelleAvance = ({ nature }: RapportCloture["avances"][number]): string =>
  nature === "acompte" ? traduire("Acompte de réservation") : traduire("Carte prépayée chargée");

const nombrePaiements = (n: number) => traduirePluriel(n, "{n} paiement", "{n} paiements");
/**
 * False for an empty list, so that a section with nothing in it gets no subtitle instead of an
 * amount of 0. The list only decides whether to show the amount; `montant` is taken as given.
 */
const total = (lignes: readonly unknown[], montant: number) =>
  lignes.length > 0 && montantDansPhrase(montant);

/** A month ends with what its tills brought: their floats, added up day after day, would say nothing. */
function sommesEspeces(
  { chiffres, ecarts, especesRapportees }: RapportCloture,
  mensuel: boolean,
): LigneRapport[] {
  // Shared by both views. A gap is below 0 when cash is missing: 1,100 counted where 1,200 was
  // expected gives -100.
  const parCaissier = ecarts.map(({ caissier, montant }) => ({
    titre: joindre(traduire("Écart de caisse"), caissier),
    montant,
    signe: true,
  }));
  // The two totals treat gaps differently. For a day, `attendu` doesn't include them: 1,200
  // expected and a gap of -100 make the 1,100 counted. For a month, `especesRapportees` has
  // already taken them off, so they come first, as part of the explanation, and must not be added
  // to it again.
  return mensuel
    ? [
        ...parCaissier,
        {
          titre: traduire("Espèces rapportées"),
          detail: traduire("Par les caisses, dépenses et écarts déduits, sans leurs fonds"),
          montant: especesRapportees,
        },
      ]
    : [
        { titre: traduire("Espèces attendues dans les tiroirs"), montant: chiffres.especes.attendu },
        ...parCaissier,
      ];
}

/**
 * Only the sums depend on `mensuel`; the lines are the same per-channel amounts for a day or a
 * month.
 */
export const sectionEncaissements = (rapport: RapportCloture, mensuel: boolean): SectionRapport => ({
  icone: HandCoins,
  titre: traduire("Encaissements"),
  sousTitre: traduire("Par canal, ardoises réglées comprises"),
  vide: "",
  lignes: rapport.encaissements.map(({ canal, nombre, attendu }) => ({
    titre: LIBELLES_CANAUX[canal],
    detail: nombrePaiements(nombre),
    montant: attendu,
  })),
  sommes: sommesEspeces(rapport, mensuel),
});

/** What each operator brought. */
function sommesMobiles(mobile: readonly MouvementMobile[]): LigneRapport[] {
  // Refunds are already below 0 in `mobile`, so a plain sum gives the net: 15,000 taken and 2,000
  // given back on `mtn` make 13,000.
  const sommes = sommesPar(
    mobile,
    ({ canal }) => canal,
    ({ montant }) => montant,
  );
  // A fixed list, so the operators keep the same order whatever payment came first.
  return (["mtn", "orange", "momo"] as const).flatMap((canal) => {
    const montant = sommes.get(canal);
    // Drops a channel without payments and also one whose net is exactly 0: 5,000 taken and 5,000
    // refunded leave no sum, though both payments remain in the lines.
    return montant ? { titre: LIBELLES_CANAUX[canal], couleur: COULEURS_OPERATEURS[canal], montant } : [];
  });
}

/** Each payment; of a month, each day. */
export const sectionMobile = (
  { mobile, mobileParJour }: RapportCloture,
  mensuel: boolean,
): SectionRapport => ({
  icone: Smartphone,
  titre: traduire("MTN MoMo et Orange Money"),
  sousTitre: mensuel ? traduire("Jour par jour") : traduire("Paiement par paiement"),
  vide: traduire("Aucun paiement Mobile Money"),
  lignes: mensuel
    ? mobileParJour.map(({ jour, mtn, orange, momo }) => ({
        titre: dateCourteCloture(jour),
        detail: joindre(
          mtn !== 0 && `${traduire("MTN")} ${montantDansPhrase(mtn)}`,
          orange !== 0 && `${traduire("Orange")} ${montantDansPhrase(orange)}`,
        ),
        montant: mtn + orange + momo,
      }))
    : mobile.map(({ creeLe, canal, montant, nature, pour, reference, telephone, caissier }) => ({
        creeLe,
        titre: joindre(pour, NATURES_MOBILE[nature]),
        detail: joindre(LIBELLES_CANAUX[canal], reference, telephone, caissier),
        couleur: COULEURS_OPERATEURS[canal],
        montant,
      })),
  sommes: sommesMobiles(mobile),
});

/** From what was ordered to what stayed sold; nothing where both are the same. */
function ventes({ ventes: { commande, ecarts, vendu, retours, net } }: RapportCloture): SectionRapport[] {
  // Without gaps or returns, the ordered, sold and net amounts would be one figure repeated. The
  // empty array disappears when `sectionsRapport` spreads it.
  if (!ecarts.length && !retours.length) return [];
  // Reads as an addition from top to bottom: ordered, plus the gaps, gives the sales; less the
  // returns, gives the net. Gaps carry their own sign, whereas returns are positive in the report
  // and negated here. For example, sales of 20,000 with a return of 2,000 show 20,000, then
  // -2,000, then 18,000. The net line appears only with returns, since it would otherwise repeat
  // the total.
  return [
    {
      icone: ReceiptText,
      titre: traduire("Ventes"),
      sousTitre: traduire("Des articles commandés aux ventes de la période"),
      vide: "",
      lignes: [
        { titre: traduire("Articles commandés"), montant: commande },
        ...ecarts.map(({ libelle: titre, montant }) => ({ titre, montant, signe: true })),
      ],
      sommes: [
        { titre: traduire("Total des ventes"), montant: vendu },
        ...retours.map(({ creeLe, ticket, motif, par, montant }) => ({
          creeLe,
          titre: traduire("Retour sur le ticket {numero}", { numero: ticket }),
          detail: joindre(motif, par),
          montant: -montant,
          signe: true,
        })),
        ...(retours.length ? [{ titre: traduire("Ventes nettes"), montant: net }] : []),
      ],
    },
  ];
}

/**
 * Two independent lists: sales put on a tab in the period, one line each, and tabs settled in it,
 * told as one count and total. The settled amount isn't taken off the lines, and it can be there
 * when no new tab was opened. The local name `ventes` hides the function of that name above.
 */
function impayes({ impayes: ventes, reglementsArdoise, totaux }: RapportCloture): SectionRapport {
  const regles = reglementsArdoise.length;
  return {
    icone: NotebookPen,
    titre: traduire("Impayés (ardoises)"),
    sousTitre:
      ventes.length > 0 &&
      traduire("{montant} mis sur ardoise", { montant: montantDansPhrase(totaux.impayes) }),
    vide: traduire("Aucune ardoise"),
    lignes: ventes.map(({ creeLe, client, table, caissier, montant }) => ({
      creeLe,
      titre: client,
      detail: joindre(table, caissier),
      montant,
    })),
    sommes: regles
      ? [
          {
            titre: traduirePluriel(regles, "{n} ardoise réglée", "{n} ardoises réglées"),
            montant: totaux.reglementsArdoise,
          },
        ]
      : [],
  };
}

function prepayes({ avances, remboursements, prepayes: payees, totaux }: RapportCloture): SectionRapport[] {
  // Any one of the three lists is enough. With only two sales paid from a card, the section has no
  // lines but still has its sum.
  if (!avances.length && !remboursements.length && !payees.length) return [];
  // Money paid in advance is positive and refunds are negated, so the lines show both directions.
  // Sales paid from that money are kept out of the lines and told as one sum, because they use up
  // an advance and bring no new money. An advance without a channel simply has no channel in its
  // detail.
  return [
    {
      icone: CreditCard,
      titre: traduire("Cartes prépayées et acomptes"),
      sousTitre: traduire("Argent versé d’avance par les clients"),
      vide: "",
      lignes: [
        ...avances.map((avance) => ({
          creeLe: avance.creeLe,
          titre: avance.client,
          detail: joindre(
            libelleAvance(avance),
            avance.canal && LIBELLES_CANAUX[avance.canal],
            avance.caissier,
          ),
          montant: avance.montant,
          signe: true,
        })),
        ...remboursements.map(({ creeLe, client, motif, par, montant }) => ({
          creeLe,
          titre: client,
          detail: joindre(traduire("Remboursé en espèces"), motif, par),
          montant: -montant,
          signe: true,
        })),
      ],
      sommes: payees.length
        ? [
            {
              titre: traduirePluriel(
                payees.length,
                "{n} vente payée avec la carte ou l’acompte",
                "{n} ventes payées avec la carte ou l’acompte",
              ),
              montant: totaux.prepayes,
            },
          ]
        : [],
    },
  ];
}

/**
 * Left out altogether when nothing is owed back, so it needs no text for the empty case. The table
 * serves as the title of each line.
 */
const tropPercus = ({ tropPercus: additions, totaux }: RapportCloture): SectionRapport[] =>
  additions.length
    ? [
        {
          icone: Wallet,
          titre: traduire("Trop-perçus à rendre"),
          sousTitre: montantDansPhrase(totaux.tropPercus),
          vide: "",
          lignes: additions.map(({ creeLe, table, montant }) => ({ creeLe, titre: table, montant })),
        },
      ]
    : [];

/**
 * An empty reason falls back to the label of the nature, which `||` does for an empty string and
 * `??` wouldn't. The badge shows the nature in either case, so a reduction with a reason still
 * tells its kind.
 */
const reductions = ({ reductions: accordees, totaux }: RapportCloture): SectionRapport => ({
  icone: Gift,
  titre: traduire("Réductions et offerts"),
  sousTitre: total(accordees, totaux.reductions),
  vide: traduire("Aucune réduction"),
  lignes: accordees.map(({ creeLe, motif, nature, table, par, validePar, montant }) => ({
    creeLe,
    titre: motif || LIBELLES_REDUCTIONS[nature],
    detail: joindre(table, par, validePar && traduire("accordé par {nom}", { nom: validePar })),
    pastille: { texte: LIBELLES_REDUCTIONS[nature], ton: nature === "offert" ? "laiton" : "neutre" },
    montant,
  })),
});

/**
 * `valeurs` is matched to the losses by position, so it must keep the length and order of
 * `avaries`; sorting or filtering one alone would put a cost on the wrong loss. Without it, both
 * the subtitle and the amounts are undefined while the losses stay listed. With [900] and one
 * loss, the line shows 900 and the subtitle tells the same sum.
 */
const avaries = (
  { avaries: pertes }: RapportCloture,
  valeurs: readonly number[] | undefined,
): SectionRapport => ({
  icone: PackageMinus,
  titre: traduire("Avaries et pertes"),
  sousTitre:
    valeurs &&
    pertes.length > 0 &&
    traduire("{montant} au prix d’achat", {
      montant: montantDansPhrase(sommeDe(valeurs, (valeur) => valeur)),
    }),
  vide: traduire("Aucune avarie"),
  lignes: pertes.map(({ creeLe, quantite, unite, nom, motif, note, par }, rang) => ({
    creeLe,
    titre: joindre(quantiteAvecUnite(quantite, unite), nom),
    detail: joindre(MOTIFS_PERTE[motif], note, par),
    montant: valeurs?.[rang],
  })),
});

/**
 * Passes a missing name through, and `joindre` then leaves that part out of the detail.
 */
const validation = (nom: string | undefined) => nom && traduire("validé par {nom}", { nom });

/**
 * The quantity goes through `texteDecimal` because a number put straight into the template would
 * be written the JavaScript way, with a point. Amounts keep the sign the report gives them; the
 * title is what tells that they were cancelled.
 */
const annulations = ({ annulations: annulees, totaux }: RapportCloture): SectionRapport => ({
  icone: Ban,
  titre: traduire("Annulations"),
  sousTitre: total(annulees, totaux.annulations),
  vide: traduire("Aucune annulation"),
  lignes: annulees.map(({ creeLe, qte, nom, table, motif, validePar, montant }) => ({
    creeLe,
    titre: `${texteDecimal(qte)} × ${nom}`,
    detail: joindre(table, motif, validation(validePar)),
    montant,
  })),
});

/**
 * Amounts aren't negated as returns are in `ventes`: the subtitle already says that the money left
 * the tills.
 */
const depenses = ({ depenses: sorties, totaux }: RapportCloture): SectionRapport => ({
  icone: WalletMinimal,
  titre: traduire("Dépenses"),
  sousTitre:
    sorties.length > 0 &&
    traduire("{montant} sortis des caisses", { montant: montantDansPhrase(totaux.depenses) }),
  vide: traduire("Aucune dépense"),
  lignes: sorties.map(({ creeLe, motif, libelle, par, validePar, montant }) => ({
    creeLe,
    titre: motif,
    detail: joindre(libelle, par, validation(validePar)),
    montant,
  })),
});

/**
 * Has the shape of the expenses, but without an approver in the detail.
 */
const entrees = ({ entrees: versements, totaux }: RapportCloture): SectionRapport => ({
  icone: ArrowDownToLine,
  titre: traduire("Entrées d’espèces"),
  sousTitre: total(versements, totaux.entrees),
  vide: traduire("Aucune entrée d’espèces"),
  lignes: versements.map(({ creeLe, motif, libelle, par, montant }) => ({
    creeLe,
    titre: motif,
    detail: joindre(libelle, par),
    montant,
  })),
});

/**
 * What follows the money that came in; last, what didn't happen. `valeurs`: what each loss cost, for those who may see
 * it.
 */
export function sectionsRapport(
  rapport: RapportCloture,
  valeurs: readonly number[] | undefined,
): SectionRapport[] {
  // This is the reading order among sections that are equally filled. Builders that may have
  // nothing to tell are spread, the others are placed as they are.
  const sections = [
    ...ventes(rapport),
    impayes(rapport),
    ...prepayes(rapport),
    ...tropPercus(rapport),
    reductions(rapport),
    avaries(rapport, valeurs),
    annulations(rapport),
    depenses(rapport),
    entrees(rapport),
  ];
  // False counts as 0 and true as 1, so filled sections come first. The sort is stable: if only
  // the unpaid tabs are empty, they move behind the cash entries and the rest keeps its order.
  // Sorting in place touches only the array just built.
  return sections.sort((a, b) => Number(estVide(a)) - Number(estVide(b)));
}
