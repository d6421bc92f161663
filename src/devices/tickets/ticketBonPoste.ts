/*
 * Turns one send of an order into the blocks of a slip for a preparation station. `ticketBonPoste`
 * puts the station, table, server and time at the top, then the articles with their details, then
 * the total quantity. Optional parts are written in place as undefined or false and left to
 * `blocsPresents` to take out. The result is a list of blocks, not bytes: a renderer such as
 * `ticketEnEscPos` does the rest.
 */
import type { OptionChoisie } from "@/core/data/documents/ventes";
import { sommeDe } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { arrondiQuantite } from "@/core/settings/nombres";
import type { BlocTicket } from "./blocTicket";
import { blocsPresents, qteEtNom, SEPARATEUR_TICKET } from "./enteteTicket";

export interface BonPoste {
  /** `bar`, `cuisine`, or the name of an added station. */
  station: string;
  table: string;
  serveur: string;
  fonction?: string;
  envoyeLe?: string;
  lignes: readonly {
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
 * Only the exact names `bar` and `cuisine` have titles of their own; an added station such as
 * "Pizzeria" gives "BON PIZZERIA".
 */
export function titreBonPoste(station: string): string {
  if (station === "bar") return traduire("BON BAR");
  if (station === "cuisine") return traduire("BON CUISINE");
  return traduire("BON {station}", { station: station.toUpperCase() });
}

/** What a preparation station has to make of one send. */
export function ticketBonPoste(bon: BonPoste): BlocTicket[] {
  // Without a send time, the slip shows the moment at which it is built.
  const { table, serveur, fonction, envoyeLe = maintenantServeur(), lignes } = bon;
  // Adds up quantities, not lines: 2 and 1.5 make 3.5. Rounding comes before the choice of
  // singular or plural and removes the noise of decimal sums.
  const total = arrondiQuantite(sommeDe(lignes, ({ qte }) => qte));
  // An empty text counts as absent, so an article with an empty list of options gets no blank
  // line.
  const detail = (texte: string | undefined): BlocTicket | undefined =>
    texte ? { t: "texte", texte, retrait: true } : undefined;
  return blocsPresents(
    { t: "titre", texte: titreBonPoste(bon.station) },
    bon.reimpression && { t: "centre", texte: traduire("*** RÉIMPRESSION ***") },
    { t: "centre", texte: traduire("Table {table}", { table }), gras: true },
    {
      t: "centre",
      texte: traduire("Pris par : {nom}", { nom: fonction ? `${serveur} (${fonction})` : serveur }),
      gras: true,
    },
    { t: "centre", texte: traduire("Envoyé à {heure}", { heure: formaterHeure(envoyeLe) }) },
    SEPARATEUR_TICKET,
    ...lignes.flatMap((ligne) => [
      { t: "texte", texte: qteEtNom(ligne), gras: true } as const,
      detail(ligne.options?.map(({ choix }) => choix).join(", ")),
      detail(ligne.pour && traduire("Pour : {nom}", { nom: ligne.pour })),
      detail(ligne.note && `→ ${ligne.note}`),
    ]),
    SEPARATEUR_TICKET,
    {
      t: "petit",
      texte: traduirePluriel(total, "{n} article", "{n} articles", { n: texteDecimal(total) }),
    },
  );
}
