import { grouper } from "@/core/data/listes";
import { type Plateforme, plateformeCourante } from "@/core/device/poste";
import { IDS_TABLES_CARACTERES, type TableCaracteres } from "@/devices/tickets/caracteres";
import type { ContenuBonStation } from "@/devices/tickets/ticketBonStation";

const TYPES_IMPRIMANTE_CONNUS = [
  "systeme",
  "usb",
  "serie",
  "bluetooth",
  "bluetooth-classique",
  "reseau",
  "windows",
] as const;
export type TypeImprimante = (typeof TYPES_IMPRIMANTE_CONNUS)[number];

/** A printer of this device. */
export interface Imprimante {
  id: string;
  nom: string;
  type: TypeImprimante;
  /** Tells the device among those of its type: USB identifiers, host and port, name in Windows… */
  adresse?: string;
  /** Name of the device, for people. */
  appareil?: string;
  /** Paper width in millimetres. */
  largeur: 58 | 80;
  /** Characters per line, for the print heads that are narrower than most on their paper. */
  colonnes?: 42;
  table: TableCaracteres;
  coupe: boolean;
  /** Bauds; serial printers only. */
  vitesse?: number;
  /** Windows printers only: raw bytes, or pages through the driver. */
  langage?: "escpos" | "pilote";
  /** Receipts, bills and till reports print here. */
  tickets: boolean;
  /** Stations whose preparation slips print here. */
  postes: string[];
}

/** Offered on each platform, in this order. */
const TYPES_IMPRIMANTE: Readonly<Record<Plateforme, readonly TypeImprimante[]>> = {
  web: ["systeme", "usb", "serie", "bluetooth"],
  android: ["bluetooth-classique", "reseau", "usb", "systeme"],
  windows: ["windows", "reseau", "serie", "systeme"],
};

export const TYPES_APPLI_SEULEMENT: readonly TypeImprimante[] = ["bluetooth-classique", "reseau", "windows"];

export const VITESSE_DEFAUT = 9600;

const estRecord = (valeur: unknown): valeur is Record<string, unknown> =>
  typeof valeur === "object" && valeur !== null && !Array.isArray(valeur);
const texteNonVide = (valeur: unknown): string | undefined =>
  typeof valeur === "string" && valeur ? valeur : undefined;
const connu = <T extends string>(valeurs: readonly T[], valeur: unknown): T | undefined =>
  valeurs.find((v) => v === valeur);

function validerImprimante(stocke: unknown): Imprimante | undefined {
  if (!estRecord(stocke)) return undefined;
  const { id, nom, vitesse, postes } = stocke;
  const type = connu(TYPES_IMPRIMANTE_CONNUS, stocke.type);
  if (!type || typeof id !== "string") return undefined;
  const adresse = texteNonVide(stocke.adresse);
  const appareil = texteNonVide(stocke.appareil);
  return {
    id,
    nom: typeof nom === "string" ? nom : "",
    type,
    ...(adresse && { adresse }),
    ...(appareil && { appareil }),
    largeur: stocke.largeur === 58 ? 58 : 80,
    ...(stocke.largeur !== 58 && stocke.colonnes === 42 && { colonnes: 42 }),
    table: connu(IDS_TABLES_CARACTERES, stocke.table) ?? "cp858",
    coupe: stocke.coupe !== false,
    ...(type === "serie" && {
      vitesse: typeof vitesse === "number" && vitesse > 0 ? vitesse : VITESSE_DEFAUT,
    }),
    ...(type === "windows" && { langage: stocke.langage === "pilote" ? "pilote" : "escpos" }),
    tickets: stocke.tickets === true,
    postes: Array.isArray(postes) ? [...new Set(postes.filter((poste) => typeof poste === "string"))] : [],
  };
}

/** Whatever the storage holds, as a clean list. */
export function validerImprimantes(liste: unknown): Imprimante[] {
  const parId = new Map<string, Imprimante>();
  for (const stocke of Array.isArray(liste) ? liste : []) {
    const imprimante = validerImprimante(stocke);
    if (imprimante && !parId.has(imprimante.id)) parId.set(imprimante.id, imprimante);
  }
  return [...parId.values()];
}

/** The settings of devices that knew a single printer. */
export function migrerImprimante(ancien: Readonly<Record<string, unknown>>): Imprimante[] {
  const { mode = "navigateur", fichesPostes } = ancien;
  const postes = Array.isArray(fichesPostes) ? fichesPostes.filter((poste) => typeof poste === "string") : [];
  if (mode === "navigateur" && !postes.length) return [];
  const type = mode === "navigateur" ? "systeme" : mode;
  return validerImprimantes([
    { ...ancien, id: "imprimante-1", nom: "", type, adresse: undefined, tickets: true, postes },
  ]);
}

export const nouvelleImprimante = (
  type: TypeImprimante,
  imprimantes: readonly Imprimante[],
  id: string,
): Imprimante => ({
  id,
  nom: "",
  type,
  largeur: 80,
  table: "cp858",
  coupe: true,
  ...(type === "serie" && { vitesse: VITESSE_DEFAUT }),
  ...(type === "windows" && { langage: "escpos" }),
  tickets: !imprimantes.some(({ tickets }) => tickets),
  postes: [],
});

export interface ChoixImprimante {
  /** Station whose slip is printed; a receipt without it. */
  poste?: string;
  /** A station without a printer prints on the receipt printer. */
  repli?: boolean;
}

export function imprimantePour(
  imprimantes: readonly Imprimante[],
  { poste, repli }: ChoixImprimante = {},
): Imprimante | undefined {
  const sienne = poste ? imprimantes.find(({ postes }) => postes.includes(poste)) : undefined;
  if (sienne || (poste && !repli)) return sienne;
  return imprimantes.find(({ tickets }) => tickets);
}

export const stationsImprimees = (imprimantes: readonly Imprimante[]): string[] => [
  ...new Set(imprimantes.flatMap(({ postes }) => postes)),
];

/** The slip of one station. */
export interface BonAImprimer {
  poste: string;
  contenu: ContenuBonStation;
}

/** Slips by the id of the printer that takes them; "" for those that none takes. */
export function repartirParImprimante(
  imprimantes: readonly Imprimante[],
  bons: readonly BonAImprimer[],
  repli: boolean,
): Map<string, BonAImprimer[]> {
  return grouper(bons, ({ poste }) => imprimantePour(imprimantes, { poste, repli })?.id ?? "");
}

/** Takes raw ESC/POS bytes; the others get pages. */
export const impressionDirecte = ({ type, langage }: Pick<Imprimante, "type" | "langage">): boolean =>
  type === "windows" ? langage !== "pilote" : type !== "systeme";

/** What the web view must offer for a type to be possible. */
const ACCES_WEB = { usb: "usb", serie: "serial", bluetooth: "bluetooth" } as const;

export function connexionsPossibles(): { type: TypeImprimante; possible: boolean }[] {
  const plateforme = plateformeCourante();
  const offerts = TYPES_IMPRIMANTE[plateforme].map((type) => ({
    type,
    possible:
      plateforme !== "web" || !(type in ACCES_WEB) || ACCES_WEB[type as keyof typeof ACCES_WEB] in navigator,
  }));
  if (plateforme !== "web") return offerts;
  return [...offerts, { type: "reseau", possible: false }, { type: "bluetooth-classique", possible: false }];
}

/** Another printer record that can't be told apart from this one. */
export function imprimanteEnDouble(
  imprimantes: readonly Imprimante[],
  { id, type, adresse = "" }: Imprimante,
): Imprimante | undefined {
  if (type === "systeme" || (!adresse && type !== "serie")) return undefined;
  return imprimantes.find(
    (autre) => autre.id !== id && autre.type === type && (autre.adresse ?? "") === adresse,
  );
}

const PORT_IMPRIMANTE = 9100;

function hoteValide(hote: string): boolean {
  if (/^[\d.]+$/.test(hote)) {
    const octets = hote.split(".");
    return (
      octets.length === 4 &&
      octets.every((octet) => /^(0|[1-9]\d{0,2})$/.test(octet) && Number(octet) <= 255) &&
      hote !== "0.0.0.0" &&
      hote !== "255.255.255.255"
    );
  }
  return hote.length <= 253 && hote.split(".").every((nom) => /^[a-z\d](?:[a-z\d-]*[a-z\d])?$/i.test(nom));
}

/** `192.168.1.50` or `imprimante.local:9101`; null for anything else. */
export function analyserAdresseReseau(texte: string): { hote: string; port: number } | null {
  const [, hote = "", chiffres] = /^([a-z\d.-]+)(?::(\d{1,5}))?$/i.exec(texte.trim()) ?? [];
  const port = chiffres ? Number(chiffres) : PORT_IMPRIMANTE;
  return hoteValide(hote) && port >= 1 && port <= 65_535 ? { hote, port } : null;
}
