import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import { bonOuvert } from "@/domain/purchasing/suiviFournisseurs";
import { bonsCommande } from "@/domain/stock/commandesEnCours";
import type { ChargeurEcran } from "@/ui/blocks/EcranDiffere";
import type { SuiteFenetre } from "./fenetres";

/** What every tab is given besides the lists of the store. */
export interface ProprietesOnglet extends Pick<SuiteFenetre, "ouvrir"> {
  /** The day where the establishment is. */
  aujourdhui: string;
}

interface ContexteOnglets {
  role: string | undefined;
  donnees: Collections;
  aujourdhui: string;
}

interface OngletAchats {
  id: string;
  libelle: string;
  si?: (contexte: ContexteOnglets) => boolean;
  compte?: (contexte: ContexteOnglets) => number | undefined;
  charger: ChargeurEcran<ProprietesOnglet>;
}

/** The tabs of the screen, each loaded when it is first opened. */
const ONGLETS: readonly OngletAchats[] = [
  {
    id: "commandes",
    libelle: traduire("Commandes"),
    compte: ({ donnees, aujourdhui }) =>
      [...bonsCommande(donnees, aujourdhui).values()].filter(bonOuvert).length || undefined,
    charger: () => import("./orders/OngletCommandes").then((m) => m.OngletCommandes),
  },
  {
    id: "fournisseurs",
    libelle: traduire("Fournisseurs"),
    compte: ({ donnees }) => donnees.fournisseurs.filter(({ actif }) => actif).length,
    charger: () => import("./suppliers/OngletFournisseurs").then((m) => m.OngletFournisseurs),
  },
];

/** The tabs that somebody gets, with what waits in each. */
export const ongletsAchats = (contexte: ContexteOnglets) =>
  ONGLETS.filter(({ si }) => si?.(contexte) ?? true).map(({ compte, ...onglet }) => ({
    ...onglet,
    compte: compte?.(contexte),
  }));
