/*
 * Builds two texts for a client, a quote with its priced lines and a notice that the object is
 * ready. Both take the job as it stands and leave the look of amounts to the caller's formater,
 * then join their lines with line breaks.
 */
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { preciser } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { type EtatTravail, nomAvecQualite } from "./travaux";

interface Expediteur {
  etablissement: string;
  formater: (montant: number) => string;
}

/** What the work would cost, for the client to agree to. */
export const messageDevisTravail = (
  { numero, objet, client, lignes, total }: EtatTravail,
  { etablissement, formater }: Expediteur,
): string =>
  [
    traduire("Bonjour {nom},", { nom: client.nom }),
    traduire("Devis pour {objet} chez {etablissement} (n° {numero}) :", { objet, etablissement, numero }),
    ...lignes.map((ligne) =>
      preciser(`${texteDecimal(ligne.qte)} × ${nomAvecQualite(ligne)}`, formater(montantLigne(ligne))),
    ),
    traduire("Total : {total}.", { total: formater(total) }),
  ].join("\n");

/**
 * With nothing left to pay, the last entry is false and the filter drops it, so the message ends
 * without an empty line.
 */
export const messageObjetPret = (
  { numero, objet, client }: EtatTravail,
  { etablissement, formater, reste }: Expediteur & { reste: number },
): string =>
  [
    traduire("Bonjour {nom},", { nom: client.nom }),
    traduire("{objet} est prêt chez {etablissement} (n° {numero}).", { objet, etablissement, numero }),
    reste > 0 && traduire("Reste à payer : {reste}.", { reste: formater(reste) }),
  ]
    .filter(Boolean)
    .join("\n");
