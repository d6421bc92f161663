/*
 * Decides which buttons stand at the head of the stock screen for a given role. The table holds
 * the candidates in display order, and `actionsStock` filters it without reordering, so the last
 * entry left keeps its meaning as the main button.
 */
import { ArrowLeftRight, ClipboardCheck, ClipboardPen, PackageMinus, PackagePlus, Plus } from "lucide-react";
import { aDroit } from "@/core/access/droits";
import type { Droit } from "@/core/access/tables/groupesDroits";
import { estRelieServeur } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import type { Icone } from "@/ui/theme/classes";
import type { FenetreStock } from "./fenetres";

export const VERS_COMMANDES = "/achats?onglet=commandes";

interface ActionStock {
  libelle: string;
  icone: Icone;
  /**
   * The right that `aDroit` checks against the role.
   */
  droit: Droit;
  /** A window of the screen, or the address of another one. */
  ouvre: FenetreStock | string;
  /** Only once there is stock. */
  surStock?: false;
  /**
   * Kept as a function so that it runs at each filtering, not once when the table is built; an
   * entry without it passes.
   */
  si?: () => boolean;
}

/** The buttons at the head of the screen; the last one that somebody may use is their main one. */
const ACTIONS: readonly ActionStock[] = [
  {
    libelle: traduire("Commander"),
    icone: ClipboardPen,
    droit: "stock.commande",
    ouvre: VERS_COMMANDES,
  },
  {
    libelle: traduire("Transférer"),
    icone: ArrowLeftRight,
    droit: "admin",
    ouvre: { genre: "transfert" },
    si: estRelieServeur,
  },
  {
    libelle: traduire("Inventaire"),
    icone: ClipboardCheck,
    droit: "stock.inventaire",
    ouvre: { genre: "inventaire" },
  },
  {
    libelle: traduire("Retirer du stock"),
    icone: PackageMinus,
    droit: "stock.mouvement",
    ouvre: { genre: "ajuster", mode: "sortie" },
  },
  {
    libelle: traduire("Réception"),
    icone: PackagePlus,
    droit: "stock.mouvement",
    ouvre: { genre: "reception" },
  },
  {
    libelle: traduire("Nouveau produit"),
    icone: Plus,
    droit: "admin",
    ouvre: { genre: "produit" },
    surStock: false,
  },
];

/**
 * An entry counts as needing stock unless it says `surStock: false`. With `garni` false, only
 * "Nouveau produit" can remain, and only for a role that has the "admin" right.
 */
export const actionsStock = (role: string | undefined, garni: boolean): readonly ActionStock[] =>
  ACTIONS.filter(
    ({ droit, surStock = true, si }) => (garni || !surStock) && aDroit(role, droit) && (si?.() ?? true),
  );
