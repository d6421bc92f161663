import {
  Banknote,
  BedDouble,
  BrickWall,
  CalendarDays,
  Car,
  CircleDot,
  CreditCard,
  Dices,
  Gamepad2,
  Goal,
  Joystick,
  Landmark,
  type LucideIcon,
  Mic,
  NotebookPen,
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
  Utensils,
  Wrench,
} from "lucide-react";
import type { ModePaiement } from "@/core/data/documents/commun";
import { replierAccents } from "@/core/settings/textes";

export const ICONES_MODES: Readonly<Record<ModePaiement, LucideIcon>> = {
  especes: Banknote,
  momo: Smartphone,
  carte: CreditCard,
  virement: Landmark,
  cheque: Signature,
  ardoise: NotebookPen,
};

/** Also the icons of the modules' screens and of their entries in the journal. */
export const ICONES_MODULES: Readonly<Record<string, LucideIcon>> = {
  restauration: Utensils,
  epicerie: ScanBarcode,
  agenda: CalendarDays,
  evenements: PartyPopper,
  hebergement: BedDouble,
  atelier: Wrench,
  temps: Timer,
};

export const ICONES_SECTEURS: Readonly<Record<string, LucideIcon>> = {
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

export const iconeJeu = (nom: string): LucideIcon =>
  ICONES_JEUX.find(([mots]) => mots.test(replierAccents(nom)))?.[1] ?? Joystick;
