/*
 * Puts a point of vigilance into words. The type of the point decides which of its fields are
 * read, so one function tells what happened and another who did it, who approved it and why.
 * Neither needs the other to run first. The collections serve only to find the names of clients
 * and users, while modes, losses and cash movements take their labels from tables shared with the
 * rest of the program.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import { traduire, traduirePluriel, type Variables } from "@/core/i18n/traduire";
import type { Devise } from "@/core/settings/devises";
import { formaterMontantDevise } from "@/core/settings/montants";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { citer, joindre } from "@/core/settings/textes";
import { comptesClients } from "@/domain/customers/comptesClients";
import { MOTIFS_PERTE } from "@/domain/stock/unites";
import { LIBELLES_NATURES_CAISSE } from "@/domain/till/bilanSession";
import type { GraviteVigilance, PointVigilance } from "./vigilance";

/**
 * These labels are translated once, when the module loads, unlike the texts below, which are
 * translated at each call.
 */
export const GRAVITES_VIGILANCE = {
  danger: { libelle: traduire("Grave"), ton: "danger" },
  alerte: { libelle: traduire("Alerte"), ton: "alerte" },
  info: { libelle: traduire("Info"), ton: "neutre" },
} as const satisfies Record<GraviteVigilance, { libelle: string; ton: string }>;

const TEXTES_ANNULATION = {
  servie: (quoi: Variables) => traduire("Annulé après service : {article} ({montant})", quoi),
  preparation: (quoi: Variables) => traduire("Annulé pendant la préparation : {article} ({montant})", quoi),
  envoyee: (quoi: Variables) => traduire("Annulé avant préparation : {article} ({montant})", quoi),
} as const;

/** What happened, in one line. */
export function texteVigilance(point: PointVigilance, donnees: Collections, monnaie: Devise): string {
  // Worked out before the type is known, so a point without an amount formats 0.
  const montant = formaterMontantDevise(point.montant ?? 0, monnaie);
  // Without a default, strict type checks refuse a new type of point until it has its case here.
  switch (point.type) {
    case "annulation":
      return TEXTES_ANNULATION[point.etat]({ article: point.article, montant });
    case "remise":
      return traduire("Remise de {montant} ({part} % du total)", { montant, part: point.part });
    case "retour":
      // A credit note has its own word here; the other modes are looked up in the shared labels.
      return traduire("Retour sur le ticket {ticket} : {montant} ({mode})", {
        ticket: point.ticket,
        montant,
        mode: point.mode === "avoir" ? traduire("avoir") : LIBELLES_MODES[point.mode],
      });
    case "ecart":
      return point.sens === "manque"
        ? traduire("Manque de {montant} à la clôture de la caisse", { montant })
        : traduire("Excédent de {montant} à la clôture de la caisse", { montant });
    case "sortie":
      return traduire("Sortie d’espèces de {montant} · {nature}", {
        montant,
        nature: LIBELLES_NATURES_CAISSE[point.nature],
      });
    case "ardoise":
      // The line still shows when the client isn't found, with "?" for the name.
      return traduire("Ardoise au-delà du plafond : {montant} pour {client}", {
        montant,
        client: comptesClients(donnees).get(point.clientId ?? "")?.client.nom ?? "?",
      });
    case "tiroir":
      return traduire("Tiroir-caisse ouvert sans vente");
    case "perte":
      return traduirePluriel(
        point.articles,
        "Perte déclarée ({motif}) : {n} article",
        "Perte déclarée ({motif}) : {n} articles",
        { motif: MOTIFS_PERTE[point.motif].toLowerCase() },
      );
  }
}

/**
 * A loss holds a key to look up, other points free text. A reason of blanks alone trims to
 * nothing, and `auteursVigilance` then quotes none.
 */
function motifVigilance(point: PointVigilance): string {
  if (point.type === "perte") return MOTIFS_PERTE[point.motif];
  return "motif" in point ? point.motif.trim() : "";
}

/** Who did it, who approved it and why. */
export function auteursVigilance(point: PointVigilance, donnees: Collections): string {
  const motif = motifVigilance(point);
  return joindre(
    nomUtilisateur(donnees, point.parId),
    point.valideParId && traduire("validé par {nom}", { nom: nomUtilisateur(donnees, point.valideParId) }),
    motif && citer(motif),
  );
}
