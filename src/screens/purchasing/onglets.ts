/*
 * Declares the tabs of the purchasing screen in display order and hands them to ongletsVisibles
 * together with the caller's role, data and day. Counters and conditions are functions of that
 * same context, so they follow the data whenever they are called, while the labels are translated
 * once, when the module loads. The component behind a tab comes through a dynamic import, so its
 * code isn't needed until charger is called.
 */
import { voitCouts } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { bonOuvert, bonsCommande } from "@/domain/purchasing/bonsCommande";
import { comptesFournisseurs, facturesEchues } from "@/domain/purchasing/comptesFournisseurs";
import { registreReceptions } from "@/domain/purchasing/receptions";
import { type OngletEcran, ongletsVisibles } from "@/ui/blocks/ongletsEcran";
import type { ProprietesOnglet } from "./proprietesOnglet";

interface ContexteOnglets {
  role: string | undefined;
  donnees: Collections;
  aujourdhui: Jour;
}

const ONGLETS: readonly OngletEcran<ContexteOnglets, ProprietesOnglet>[] = [
  {
    id: "apercu",
    libelle: traduire("Vue d’ensemble"),
    charger: () => import("./overview/OngletApercu").then((m) => m.OngletApercu),
  },
  {
    id: "fournisseurs",
    libelle: traduire("Fournisseurs"),
    // Inactive suppliers don't count. This counter can give 0, as it has no fallback to undefined
    // like the ones below.
    compte: ({ donnees }) => donnees.fournisseurs.filter(({ actif }) => actif).length,
    charger: () => import("./suppliers/OngletFournisseurs").then((m) => m.OngletFournisseurs),
  },
  {
    id: "commandes",
    libelle: traduire("Commandes"),
    // The map holds order states by id: two open ones give 2, and none gives undefined instead of
    // 0.
    compte: ({ donnees, aujourdhui }) =>
      [...bonsCommande(donnees, aujourdhui).values()].filter(bonOuvert).length || undefined,
    charger: () => import("./orders/OngletCommandes").then((m) => m.OngletCommandes),
  },
  {
    id: "receptions",
    libelle: traduire("Réceptions"),
    // Invoices that are still to be entered.
    compte: ({ donnees, role, aujourdhui }) =>
      (voitCouts(role) &&
        registreReceptions(donnees, aujourdhui).filter(({ aFacturer }) => aFacturer).length) ||
      undefined,
    charger: () => import("./receptions/OngletReceptions").then((m) => m.OngletReceptions),
  },
  {
    id: "retours",
    libelle: traduire("Retours"),
    charger: () => import("./returns/OngletRetours").then((m) => m.OngletRetours),
  },
  {
    id: "factures",
    libelle: traduire("Factures"),
    // The receptions counter uses the same test just to drop its number; here it decides on the
    // whole tab, whose content is about money owed.
    si: ({ role }) => voitCouts(role),
    compte: ({ donnees, aujourdhui }) =>
      facturesEchues(comptesFournisseurs(donnees, aujourdhui)).length || undefined,
    charger: () => import("./accounts/OngletComptes").then((m) => m.OngletComptes),
  },
];

export const ongletsAchats = (contexte: ContexteOnglets) => ongletsVisibles(ONGLETS, contexte);
