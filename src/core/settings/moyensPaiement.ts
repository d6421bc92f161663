/*
 * Turns an establishment's treasury settings into the list of payment means it shows, and each
 * means into the label and reference that a payment keeps. moyensPaiement builds the list, from
 * the establishment's own means or else from its accepted modes, and moyensActifs narrows it to
 * those in use. An id equal to the mode marks a plain means; generated ids start with "m-", so the
 * two kinds stay apart. The suggestions by country are a separate table, which nothing here adds
 * to the list.
 */
import type { ModePaiement } from "@/core/data/documents/commun";
import type { MoyenPaiement, ReglagesTresorerie } from "@/core/data/documents/parametres";
import { memoriser } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";

/** In display order. */
export const MODES_PAIEMENT: readonly ModePaiement[] = [
  "especes",
  "momo",
  "carte",
  "virement",
  "cheque",
  "ardoise",
];

/** Accepted by an establishment that chose none. */
export const MODES_PAIEMENT_DEFAUT: readonly ModePaiement[] = ["especes", "momo", "carte", "ardoise"];

/**
 * The labels are translated once, when the module loads. The Record type makes a new mode fail to
 * compile until it has a label here.
 */
export const LIBELLES_MODES: Readonly<Record<ModePaiement, string>> = {
  especes: traduire("Espèces"),
  momo: traduire("Mobile Money"),
  carte: traduire("Carte"),
  virement: traduire("Virement"),
  cheque: traduire("Chèque"),
  ardoise: traduire("Ardoise"),
};

export const COULEURS_MODES: Readonly<Record<ModePaiement, string>> = {
  especes: "#12B76A",
  momo: "#F79009",
  carte: "#2E90FA",
  virement: "#15B79E",
  cheque: "#667085",
  ardoise: "#7A5AF8",
};

/** Tile colours offered for a new means. */
export const PALETTE_MOYENS: readonly string[] = [
  "#FFCC00",
  "#FF7900",
  "#1DC8F2",
  "#12B76A",
  "#2E90FA",
  "#7A5AF8",
  "#E31B54",
  "#344054",
];

/**
 * || and not ??, so that a name made only of spaces also gives way to the label of the mode.
 */
export const libelleMoyen = ({ nom, mode }: Pick<MoyenPaiement, "nom" | "mode">): string =>
  nom?.trim() || LIBELLES_MODES[mode];

/** A means of its own, as the establishment has it before changing anything, carries its mode as its id. */
const moyenDeBase = (mode: ModePaiement, actif: boolean): MoyenPaiement => ({ id: mode, mode, actif });

/** The payment tiles, in order. Cash is always there and always accepted. */
export const moyensPaiement = memoriser((tresorerie?: ReglagesTresorerie): readonly MoyenPaiement[] => {
  // An empty list counts as no list: the means then come from the modes.
  if (!tresorerie?.moyens?.length) {
    // An empty modes array is kept as a choice, which leaves cash alone accepted; the defaults
    // apply only when modes is missing.
    const acceptes = tresorerie?.modes ?? MODES_PAIEMENT_DEFAUT;
    // Each mode gets a tile, refused ones being inactive rather than absent. Without settings,
    // virement and cheque are the two inactive ones.
    return MODES_PAIEMENT.map((mode) => moyenDeBase(mode, mode === "especes" || acceptes.includes(mode)));
  }
  // Cash that was switched off is switched on again in a copy, so the settings passed in stay
  // unchanged.
  const moyens = tresorerie.moyens.map((moyen) =>
    moyen.id === "especes" && !moyen.actif ? { ...moyen, actif: true } : moyen,
  );
  // Cash is recognised by its id, not its mode: another means with the mode especes doesn't
  // replace it. It goes first when it was missing, and otherwise keeps the place it was given.
  return moyens.some(({ id }) => id === "especes") ? moyens : [moyenDeBase("especes", true), ...moyens];
});

/**
 * Never empty, since cash is active in both forms of the list.
 */
export const moyensActifs = (tresorerie?: ReglagesTresorerie): MoyenPaiement[] =>
  moyensPaiement(tresorerie).filter(({ actif }) => actif);

/**
 * The id is not reserved: add it to the list before asking for another, or the same one could be
 * drawn twice.
 */
export function nouvelIdMoyen(pris: readonly string[]): string {
  for (;;) {
    // In base 36 the number reads like 0.k3f9…; slice(2, 8) drops the "0." and keeps up to six
    // characters.
    const id = `m-${Math.random().toString(36).slice(2, 8)}`;
    if (!pris.includes(id)) return id;
  }
}

/** What a payment records of its means, beside the mode: nothing for a plain mode. */
export const refMoyenPaiement = (moyen: MoyenPaiement): { moyen?: string; libelle?: string } =>
  moyen.id === moyen.mode && !moyen.nom?.trim() ? {} : { moyen: moyen.id, libelle: libelleMoyen(moyen) };

/**
 * A suggestion has neither id nor actif; both must be given before it can join the establishment's
 * means.
 */
type MoyenPropose = Pick<MoyenPaiement, "mode" | "operateur"> & { nom: string; couleur: string };

/**
 * Keyed by country code, in capitals. The Record type promises a list for any text, but a lookup
 * can still give undefined, which moyensParDefaut handles.
 */
const MOYENS_PROPOSES: Readonly<Record<string, readonly MoyenPropose[]>> = {
  AO: [
    { nom: "Multicaixa Express", mode: "carte", operateur: "mcx", couleur: "#FF7900" },
    { nom: "Multicaixa (TPA)", mode: "carte", couleur: "#2E90FA" },
    { nom: "Referência Multicaixa", mode: "virement", couleur: "#344054" },
    { nom: "KWiK", mode: "virement", couleur: "#12B76A" },
    { nom: "Unitel Money", mode: "momo", couleur: "#1DC8F2" },
    { nom: "Afrimoney", mode: "momo", couleur: "#7A5AF8" },
  ],
  MZ: [
    { nom: "M-Pesa", mode: "momo", operateur: "mpesa", couleur: "#E31B54" },
    { nom: "e-Mola", mode: "momo", couleur: "#FF7900" },
    { nom: "mKesh", mode: "momo", couleur: "#2E90FA" },
    { nom: "Cartão (POS)", mode: "carte", couleur: "#344054" },
    { nom: "Transferência / METIX", mode: "virement", couleur: "#12B76A" },
  ],
};

/**
 * Also what a country code in small letters gets, as the keys above are matched exactly.
 */
const MOYENS_AILLEURS: readonly MoyenPropose[] = [
  { nom: "MTN MoMo", mode: "momo", operateur: "mtn", couleur: "#FFCC00" },
  { nom: "Orange Money", mode: "momo", operateur: "orange", couleur: "#FF7900" },
  { nom: "Wave", mode: "momo", couleur: "#1DC8F2" },
  { nom: "Express Union Mobile", mode: "momo", couleur: "#E31B54" },
];

/** Means that people of a country pay with, offered to the owner as one-tap additions. */
export const moyensParDefaut = (pays: string): readonly MoyenPropose[] =>
  MOYENS_PROPOSES[pays] ?? MOYENS_AILLEURS;
