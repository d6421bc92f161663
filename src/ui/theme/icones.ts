/*
 * Gives icons by plain lookup for payment modes, stock movements, modules and business sectors,
 * and by words found in free text for games and rooms. The free-text functions pass the name
 * through `replierAccents`, test it against unaccented lower-case words, and end on a default icon
 * when nothing matches.
 */
import {
  ArrowLeftRight,
  Banknote,
  BedDouble,
  BrickWall,
  CalendarDays,
  Car,
  CircleDot,
  CreditCard,
  Crown,
  Dices,
  Gamepad2,
  Goal,
  House,
  Joystick,
  Landmark,
  type LucideIcon,
  Mic,
  NotebookPen,
  Package2,
  PartyPopper,
  Pill,
  Printer,
  ScanBarcode,
  Scissors,
  Shirt,
  ShoppingBasket,
  Signature,
  Smartphone,
  SteeringWheel,
  Target,
  Timer,
  Undo2,
  Utensils,
  Wrench,
} from "lucide-react";
import type { ModePaiement } from "@/core/data/documents/commun";
import { replierAccents } from "@/core/settings/textes";

/**
 * Keyed by the payment type itself, so a mode added there without an icon here fails to compile.
 */
export const ICONES_MODES: Readonly<Record<ModePaiement, LucideIcon>> = {
  especes: Banknote,
  momo: Smartphone,
  carte: CreditCard,
  virement: Landmark,
  cheque: Signature,
  ardoise: NotebookPen,
};

/** Stock movements other than receptions and losses. */
export const ICONES_MOUVEMENTS = {
  rendu: Undo2,
  retourFournisseur: Undo2,
  consigne: Package2,
  reprise: Package2,
  envoi: ArrowLeftRight,
  arrivee: ArrowLeftRight,
} as const;

/** Also the icons of the modules' screens and of their entries in the journal. */
export const ICONES_MODULES = {
  restauration: Utensils,
  epicerie: ScanBarcode,
  agenda: CalendarDays,
  evenements: PartyPopper,
  hebergement: BedDouble,
  atelier: Wrench,
  temps: Timer,
} as const;

/**
 * `commerce` is declared beside the index signature, so the type checker knows that this icon
 * exists whatever other sector names are looked up.
 */
export const ICONES_SECTEURS: { readonly [secteur: string]: LucideIcon; readonly commerce: LucideIcon } = {
  restauration: Utensils,
  commerce: ShoppingBasket,
  mode: Shirt,
  beaute: Scissors,
  evenementiel: PartyPopper,
  hotellerie: BedDouble,
  sante: Pill,
  electronique: ICONES_MODES.momo,
  auto: Car,
  services: Printer,
  loisirs: Dices,
  batiment: BrickWall,
};

/** The first rule that a game's name matches wins. */
const ICONES_JEUX: readonly [RegExp, LucideIcon][] = [
  [/ps\d|playstation|xbox|console|fifa|jeu vid|switch/, Gamepad2],
  [/billard|pool|snooker/, CircleDot],
  [/baby|foot|terrain|five/, Goal],
  [/flechette|dart/, Target],
  [/karaok|micro/, Mic],
  [/simulat|course|volant/, SteeringWheel],
];

/**
 * A name such as "console volant" fits two rules and gets `Gamepad2`, whose rule stands before
 * that of `SteeringWheel`.
 */
export const iconeJeu = (nom: string): LucideIcon =>
  ICONES_JEUX.find(([mots]) => mots.test(replierAccents(nom)))?.[1] ?? Joystick;

/** Of a category of rooms. */
export function iconeChambre(type = ""): LucideIcon {
  const categorie = replierAccents(type);
  // Tested first, so "appart suite" gets the crown and not the house.
  if (categorie.includes("suite")) return Crown;
  return /studio|appart|meubl/.test(categorie) ? House : BedDouble;
}
