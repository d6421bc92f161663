/*
 * Flattens the settings of an establishment into the values of a form, checks what was typed and
 * works out the smallest write that carries the edits. valeursFiche fills the form, and
 * verifierFiche gives one message or false per checked field. changerPays and choisirDevise return
 * patches for the form and store nothing. On saving, changementFiche passes the values before and
 * after through reglagesSaisis, so both sides are tidied alike, and changes keeps the fields that
 * differ or were not stored yet. prixRelu shows beforehand what a new currency does to a price.
 */
import type { Produit } from "@/core/data/documents/catalogue";
import type { FormatDevise, ParametresEtablissement } from "@/core/data/documents/parametres";
import { identiques } from "@/core/data/identiques";
import { traduire } from "@/core/i18n/traduire";
import { type Devise, estCodeDevise, resoudreDevise } from "@/core/settings/devises";
import { espacesInsecables, formaterMontantDevise } from "@/core/settings/montants";
import { paysParCode } from "@/core/settings/pays";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { nettoyerTelephone, normaliserTelephone } from "@/core/settings/telephones";
import { rempli, sansNuls } from "@/domain/catalogue/gestion/regle";
import type { ChangementReglages } from "@/domain/settings/gestionReglages";
import type { Erreurs, Formulaire } from "@/ui/forms/formulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";

/** What the owner types on the establishment's sheet. */
export interface ValeursFiche {
  secteur: string;
  modules: string[];
  nom: string;
  ville: string;
  pays: string;
  tva: boolean;
  /** Percent. */
  taux: number | undefined;
  /** Empty: the country's name of the tax identifier. */
  identifiant: string;
  niu: string;
  rccm: string;
  mention: string;
  adresse: string;
  telephone: string;
  finJournee: number;
  whatsapp: string;
  emails: string;
  fuseau: string;
  devise: string;
  /** What is shown otherwise than the currency has it. */
  formatDevise: FormatDevise;
  historique: number;
}

/**
 * The identifier's name becomes empty when it equals the one of the country, so a later change of
 * country brings its own name along instead of leaving the former one in the field.
 */
export function valeursFiche(reglages: Reglages): ValeursFiche {
  const { fiscalite, emailsRapport, formatDevise } = reglages;
  const { secteur, modules, nom, ville, pays, finJournee, whatsapp, fuseau, devise, historique } = reglages;
  const { tva, taux, identifiant, niu, rccm, mention, adresse = "", telephone = "" } = fiscalite;
  return {
    secteur,
    modules,
    nom,
    ville,
    pays,
    finJournee,
    whatsapp,
    fuseau,
    devise,
    historique,
    tva,
    taux,
    niu,
    rccm,
    mention,
    adresse,
    telephone,
    identifiant: identifiant === paysParCode(pays).identifiant ? "" : identifiant,
    emails: emailsRapport.join(", "),
    formatDevise: formatDevise ?? {},
  };
}

/**
 * Lower case is enough here because lireEmails lowers the text first. The domain needs at least
 * one dot and an ending of two letters or more.
 */
const EMAIL = /^[a-z0-9._%+-]+@(?:[a-z0-9-]+\.)+[a-z]{2,}$/;
/**
 * The message in verifierFiche spells this number out in words, so the two have to change
 * together.
 */
const EMAILS_MAX = 5;

/** Typed addresses, each once. */
const lireEmails = (texte: string): string[] => [
  ...new Set(
    texte
      .toLowerCase()
      .split(/[\s,;]+/)
      .filter(Boolean),
  ),
];

/**
 * Zero counts as no rate, like undefined: 19.25 and 30 pass, 0 and 30.5 do not.
 */
const tauxValide = (taux: number | undefined): taux is number => !!taux && taux <= 30;

/**
 * The rate is checked only while the tax is on, and an empty WhatsApp number passes. No address at
 * all passes too, since an empty list satisfies the test on each one.
 */
export const verifierFiche = ({ nom, tva, taux, whatsapp, pays, emails, devise }: ValeursFiche) => {
  // Repeated addresses have been merged by now: six typed with one of them twice count as five and
  // are accepted.
  const adresses = lireEmails(emails);
  return {
    nom: !nom.trim() && traduire("Indiquez le nom de l’établissement."),
    taux: tva && !tauxValide(taux) && traduire("Un taux entre 0 et 30 %, par exemple 19,25."),
    whatsapp: !!whatsapp && !normaliserTelephone(whatsapp, pays) && traduire("Numéro invalide."),
    emails:
      (adresses.length > EMAILS_MAX || !adresses.every((adresse) => EMAIL.test(adresse))) &&
      traduire("Une adresse est invalide, ou il y en a plus de cinq."),
    devise: !estCodeDevise(devise) && traduire("Le code ISO de la devise : trois lettres (QAR, KES, INR…)."),
  } satisfies Erreurs<ValeursFiche>;
};

/** Functions of the till that the sheet switches off while they have bills that nobody would find again. */
export const modulesRetenus = (
  { modules }: Pick<ValeursFiche, "modules">,
  actuels: readonly string[],
  notes: ReadonlyMap<string, number>,
): string[] => actuels.filter((module) => !modules.includes(module) && notes.has(module));

/** What another country brings with it. A mention that the owner wrote stays. */
export function changerPays(
  { pays: avant, mention }: Pick<ValeursFiche, "pays" | "mention">,
  code: string,
): Partial<ValeursFiche> {
  const pays = paysParCode(code);
  // A blank mention, or one that still equals the former country's text once trimmed, counts as
  // proposed and gives way to the new country's. A single added word makes it the owner's.
  const proposee = [undefined, "", paysParCode(avant).mention].includes(mention.trim());
  return {
    pays: code,
    mention: proposee ? (pays.mention ?? "") : mention,
    fuseau: pays.fuseau,
    taux: pays.tva,
    identifiant: "",
    ...choisirDevise(pays.devise),
  };
}

/**
 * The format is emptied with the choice, because a symbol or a layout set for the former currency
 * would otherwise be laid over the new one.
 */
export const choisirDevise = (devise: string): Pick<ValeursFiche, "devise" | "formatDevise"> => ({
  devise,
  formatDevise: {},
});

/** How the price of an article reads before and after a change of currency, which converts nothing. */
export interface PrixRelu {
  nom: string;
  avant: string;
  apres: string;
}

export function prixRelu(
  { devise, formatDevise }: Pick<ValeursFiche, "devise" | "formatDevise">,
  monnaie: Devise,
  produits: readonly Produit[],
): PrixRelu | undefined {
  const nouvelle = resoudreDevise(devise, formatDevise);
  // An article at zero would show nothing of the change, so the first one with a price serves as
  // the example.
  const article = produits.find(({ prix }) => prix > 0);
  // No article with a price, or the same code and the same decimals, means nothing to show. A new
  // symbol alone therefore gives no example.
  if (!article || (nouvelle.code === monnaie.code && nouvelle.decimales === monnaie.decimales))
    return undefined;
  // The same stored number is formatted twice, under the current currency and under the chosen
  // one. If both texts come out equal, there is nothing to warn about either.
  const avant = formaterMontantDevise(article.prix, monnaie);
  const apres = formaterMontantDevise(article.prix, nouvelle);
  return avant === apres
    ? undefined
    : { nom: article.nom, avant: espacesInsecables(avant), apres: espacesInsecables(apres) };
}

/** The values as the settings store them; null removes one. */
function reglagesSaisis(valeurs: ValeursFiche) {
  const { secteur, modules, pays, fuseau, devise, finJournee, historique, tva, taux } = valeurs;
  // The symbol is taken out of the format to be trimmed: one made of spaces counts as none typed.
  const { symbole = "", ...format } = valeurs.formatDevise;
  const formatDevise = sansNuls({ ...format, symbole: symbole.trim() || undefined });
  return {
    seuls: { nom: valeurs.nom.trim(), ville: valeurs.ville.trim(), secteur, modules },
    parametres: {
      pays,
      fuseau,
      devise,
      finJournee,
      historique,
      formatDevise: rempli(formatDevise) ?? null,
      whatsapp: nettoyerTelephone(valeurs.whatsapp),
      emailsRapport: lireEmails(valeurs.emails),
    },
    fiscalite: {
      tva,
      taux: tauxValide(taux) ? taux : undefined,
      identifiant: valeurs.identifiant.trim().toUpperCase(),
      niu: valeurs.niu.trim().toUpperCase(),
      rccm: valeurs.rccm.trim().toUpperCase(),
      mention: valeurs.mention.trim(),
      adresse: valeurs.adresse.trim(),
      telephone: valeurs.telephone.trim(),
    },
  };
}

/** What was changed here, and what the sheet showed without its being stored: the next device would guess otherwise. */
function changes<G extends object>(avant: G, apres: G, stockes: object = {}): Partial<G> | undefined {
  const deja = stockes as Record<string, unknown>;
  // A field goes in when its value differs from the one before, or when nothing is stored under
  // its name and the value is not null, blank or an empty list. An address that was emptied is
  // therefore written as blank, while one that was blank all along is left out. Undefined never
  // goes in, so a rate that fails tauxValide leaves the stored one alone.
  const champs = Object.entries(apres).filter(
    ([nom, valeur]) =>
      valeur !== undefined &&
      (!identiques(avant[nom as keyof G], valeur) ||
        (deja[nom] === undefined && !identiques(valeur, null) && valeur !== "" && !identiques(valeur, []))),
  );
  // Undefined rather than an empty object lets changementFiche leave out the whole group.
  return champs.length ? (Object.fromEntries(champs) as Partial<G>) : undefined;
}

/** Only what the owner changed goes into the write: others may have changed the rest meanwhile. */
export function changementFiche(
  avant: ValeursFiche,
  apres: ValeursFiche,
  stockes: ParametresEtablissement = {},
): ChangementReglages {
  // Both sides get the same trimming and upper case, so a space added after a name, or an
  // identifier retyped in lower case, does not count as a change.
  const [depart, voulu] = [reglagesSaisis(avant), reglagesSaisis(apres)];
  // Without stored settings each filled field counts as not stored, so a first save writes them
  // all, even those that were merely shown.
  const parametres = changes(depart.parametres, voulu.parametres, stockes.parametres);
  const fiscalite = changes(depart.fiscalite, voulu.fiscalite, stockes.fiscalite);
  return {
    ...changes(depart.seuls, voulu.seuls, stockes),
    ...(parametres && { parametres }),
    ...(fiscalite && { fiscalite: fiscalite as ChangementReglages["fiscalite"] }),
  };
}

/** Of a card that holds some of these values. */
export interface ProprietesFiche {
  de: Formulaire<ValeursFiche>;
}

/**
 * Resolves the currency from what the form holds at the moment, so a card can show amounts under a
 * choice that is not saved yet.
 */
export function useDeviseFiche({ de }: ProprietesFiche): Devise {
  const code = useValeurs(de, ({ devise }) => devise);
  const format = useValeurs(de, ({ formatDevise }) => formatDevise);
  return resoudreDevise(code, format);
}
