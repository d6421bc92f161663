/*
 * Builds the slip that tells a preparation station what to make, as blocks for the ticket
 * renderers. `ticketBonStation` sets the heading and the closing count, and `blocsArticle` gives
 * the lines of one article. Both pass their optional parts through `blocsPresents`, so a missing
 * note or function takes no space on the paper.
 */
import type { OptionChoisie } from "@/core/data/documents/ventes";
import { sommeDe } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { arrondiQuantite, compterArticles } from "@/core/settings/nombres";
import { titreTable } from "@/domain/orders/libellesCommandes";
import {
  type BlocTicket,
  blocCentre,
  blocPetit,
  blocRetrait,
  blocsPresents,
  blocTexte,
  blocTitre,
  SEPARATEUR_TICKET,
} from "./blocTicket";
import { qteEtNom } from "./enteteTicket";

export interface ContenuBonStation {
  /** `bar`, `cuisine`, or the name of an added station. */
  station: string;
  table: string;
  serveur: string;
  fonction?: string;
  envoyeLe?: string;
  lignes: readonly {
    /** The line that it was made from. */
    _id?: string;
    qte: number;
    nom: string;
    options?: readonly Pick<OptionChoisie, "choix">[];
    /** Composed menu that the article belongs to. */
    pour?: string;
    note?: string;
  }[];
  reimpression?: boolean;
}

/**
 * Added stations have no translation of their own, so their name goes in capitals into a general
 * title.
 */
function titreBonStation(station: string): string {
  if (station === "bar") return traduire("BON BAR");
  if (station === "cuisine") return traduire("BON CUISINE");
  return traduire("BON {station}", { station: station.toUpperCase() });
}

/**
 * The bold line gives quantity and name; below it, indented, come the choices on one line, the
 * composed menu and the note. Choices "saignant" and "frites" read "saignant, frites".
 */
const blocsArticle = (ligne: ContenuBonStation["lignes"][number]): BlocTicket[] => {
  // No options and an empty list both give an empty string, which the `&&` below turns into no
  // block.
  const options = (ligne.options ?? []).map(({ choix }) => choix).join(", ");
  return blocsPresents(
    blocTexte(qteEtNom(ligne), true),
    options && blocRetrait(options),
    ligne.pour && blocRetrait(traduire("Pour : {nom}", { nom: ligne.pour })),
    ligne.note && blocRetrait(`→ ${ligne.note}`),
  );
};

/** What a preparation station has to make of one send. */
export function ticketBonStation(bon: ContenuBonStation): BlocTicket[] {
  // The default applies to an undefined time only and is the server's clock at the time of the
  // call.
  const { table, serveur, fonction, envoyeLe = maintenantServeur(), lignes } = bon;
  // Quantities can be fractions, so their sum is rounded: 1.5 and 2 count as 3.5 articles, not as
  // two lines.
  const total = arrondiQuantite(sommeDe(lignes, ({ qte }) => qte));
  const nom = fonction ? `${serveur} (${fonction})` : serveur;
  return blocsPresents(
    blocTitre(titreBonStation(bon.station)),
    bon.reimpression && blocCentre(traduire("*** RÉIMPRESSION ***")),
    blocCentre(titreTable(table), true),
    blocCentre(traduire("Pris par : {nom}", { nom }), true),
    blocCentre(traduire("Envoyé à {heure}", { heure: formaterHeure(envoyeLe) })),
    SEPARATEUR_TICKET,
    lignes.flatMap(blocsArticle),
    SEPARATEUR_TICKET,
    blocPetit(compterArticles(total)),
  );
}
