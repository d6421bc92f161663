/*
 * Turns the rows of a spreadsheet into candidate clients or suppliers, each with the reasons that
 * keep it from being imported. Headings are matched to fields, then each row is cleaned, checked
 * and compared with the contacts on record and the rows above it, which is why file order matters.
 * Names are compared by their key and phones in international form. A name met before is an error,
 * while a phone met before is only reported in repetitions.
 */
import type { Client } from "@/core/data/documents/ventes";
import type { Devise } from "@/core/settings/devises";
import { chiffresInternationaux, retablirZero } from "@/core/settings/numerosTelephone";
import { cleNom, couper } from "@/core/settings/textes";
import {
  type ChampImport,
  type LectureImport,
  lireChamps,
  lireMontant,
  type Repetition,
  Repetitions,
  type TableauCsv,
} from "./lireCsv";

export type ChampContact = "nom" | "telephone" | "email" | "adresse" | "niu" | "note" | "plafond" | "delai";

/** For clients and suppliers alike. */
const COLONNES_CONTACTS: readonly ChampImport<ChampContact>[] = [
  {
    cle: "nom",
    requis: true,
    noms: [
      "nom",
      "client",
      "fournisseur",
      "raison sociale",
      "name",
      "customer",
      "supplier",
      "nombre",
      "cliente",
      "proveedor",
      "razon social",
      "nome",
      "fornecedor",
      "denominacao social",
    ],
  },
  {
    cle: "telephone",
    noms: [
      "telephone",
      "tel",
      "portable",
      "mobile",
      "phone",
      "whatsapp",
      "telefono",
      "movil",
      "celular",
      "telefone",
      "telemovel",
    ],
  },
  {
    cle: "email",
    noms: ["email", "e mail", "mail", "courriel", "correo", "correo electronico", "correio eletronico"],
  },
  {
    cle: "adresse",
    noms: ["adresse", "address", "quartier", "direccion", "barrio", "morada", "endereco", "bairro"],
  },
  {
    cle: "niu",
    noms: [
      "niu",
      "nif",
      "ncc",
      "ifu",
      "ninea",
      "nuit",
      "identifiant fiscal",
      "numero contribuable",
      "tax id",
      "identificacion fiscal",
      "numero de identificacion fiscal",
      "numero de identificacao fiscal",
    ],
  },
  { cle: "note", noms: ["note", "notes", "remarque", "nota", "notas", "observaciones", "observacoes"] },
  {
    cle: "plafond",
    noms: [
      "plafond",
      "credit",
      "plafond ardoise",
      "credit limit",
      "limite",
      "limite de credito",
      "credito",
      "limite de fiado",
    ],
  },
  {
    cle: "delai",
    noms: [
      "delai",
      "delai de livraison",
      "delai livraison",
      "lead time",
      "plazo",
      "plazo de entrega",
      "prazo",
      "prazo de entrega",
    ],
  },
];

/**
 * "nomDouble" is a name on record already, "nomRepete" one that an earlier line of the file has. A
 * line gets at most one of the four name errors.
 */
export type ErreurContact =
  | "nom"
  | "nomCoupe"
  | "nomDouble"
  | "nomRepete"
  | "telephone"
  | "email"
  | "niu"
  | `nombre:${"plafond" | "delai"}`;

export interface LigneImportContact {
  /** In the file, from 2. */
  ligne: number;
  nom: string;
  /**
   * Empty when there is none; a text that is no phone is kept as typed, next to its error.
   */
  telephone: string;
  note: string;
  email?: string;
  adresse?: string;
  niu?: string;
  /** What the client may owe, in minor units. */
  plafond?: number;
  /** Days that the supplier takes. */
  delai?: number;
  repetitions: readonly Repetition[];
  erreurs: readonly ErreurContact[];
}

/**
 * In days, and still accepted itself: 61 is refused.
 */
const DELAI_MAX = 60;

/** Every line of a file of clients or suppliers, with what keeps it from coming in. */
export function lireContacts(
  tableau: TableauCsv,
  connus: Iterable<Pick<Client, "nom" | "telephone">>,
  { devise, pays }: { devise: Devise; pays: string },
): LectureImport<ChampContact> & { contacts: readonly LigneImportContact[] } {
  const lecture = lireChamps(tableau, COLONNES_CONTACTS);
  // Gone through twice below, which an iterator that can be read only once wouldn't allow.
  const presents = Array.from(connus);
  const pris = new Set(presents.map(({ nom }) => cleNom(nom)));
  const numero = (telephone: string) => telephone && chiffresInternationaux(telephone, pays);
  const noms = new Repetitions("nom");
  // Filled with the recorded phones first, so a match there gives a contact's name, and a match
  // within the file gives a line number. Empty phones never match, as chercher skips an empty
  // text.
  const telephones = new Repetitions(
    "telephone",
    presents.map(({ nom, telephone = "" }) => [numero(telephone), nom] as const),
  );

  const contacts = lecture.lignes.map(({ ligne, texte }): LigneImportContact => {
    const erreurs: ErreurContact[] = [];
    // Hands back the value even when it is refused, so that the line can still show what was
    // typed. An empty value becomes undefined without an error.
    const verifier = (valeur: string, forme: RegExp, erreur: ErreurContact) => {
      if (valeur && !forme.test(valeur)) erreurs.push(erreur);
      return valeur || undefined;
    };
    // NaN fails both comparisons and is refused like a number out of range. The maximum applies
    // before rounding, so a delay of 60.4 is refused. With two decimals, 10.000,50 gives 1000050.
    const entier = (cle: "plafond" | "delai", decimales: number, maximum: number) => {
      const lu = lireMontant(texte(cle), decimales);
      if (lu === null) return undefined;
      if (lu >= 0 && lu <= maximum) return Math.round(lu * 10 ** decimales);
      erreurs.push(`nombre:${cle}`);
      return undefined;
    };

    const nom = couper(texte("nom"), 60).trim();
    const present = pris.has(cleNom(nom));
    // A name on record isn't noted among those of the file, so its later copies are "nomDouble" as
    // well, never "nomRepete".
    const memeNom = present ? [] : noms.chercher(cleNom(nom), ligne);
    if (!nom) erreurs.push("nom");
    else if (/[\r\n]/.test(texte("nom"))) erreurs.push("nomCoupe");
    else if (present) erreurs.push("nomDouble");
    else if (memeNom.length) erreurs.push("nomRepete");
    // A text without any digit is no number either.
    const telephone = verifier(
      retablirZero(texte("telephone").replace(/[^\d+]/g, ""), pays) || texte("telephone"),
      /^\+?\d{8,15}$/,
      "telephone",
    );
    // The checks of the email, niu, limit and delay run while this object is built, and add to the
    // same array that erreurs refers to.
    return {
      ligne,
      nom,
      telephone: telephone ?? "",
      repetitions: [...memeNom, ...(present ? [] : telephones.chercher(numero(telephone ?? ""), ligne))],
      note: couper(texte("note"), 200).trim(),
      email: verifier(texte("email").toLowerCase(), /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/, "email"),
      adresse: couper(texte("adresse"), 120).trim() || undefined,
      niu: verifier(texte("niu").toUpperCase().replace(/\s/g, ""), /^[A-Z\d]{5,20}$/, "niu"),
      plafond: entier("plafond", devise.decimales, Number.POSITIVE_INFINITY),
      delai: entier("delai", 0, DELAI_MAX),
      erreurs,
    };
  });
  return { ...lecture, contacts };
}
