/*
 * Builds the HTML of a signed work certificate from an employee's record, the signatory, the
 * business settings and a day of issue. A recorded departure switches the title, the tense of the
 * declaration and the closing sentence together. Sentences are put together as plain text first
 * and escaped once, when they enter the markup.
 */
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { dateLongue } from "@/core/settings/fuseaux";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { echapperHtmlImpression as h } from "@/devices/tickets/ticketEnHtml";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { TYPES_CONTRAT } from "@/domain/staff/libellesPersonnel";
import { enteteRh, signatureRh } from "./documentRh";

interface Signataire {
  nom: string;
  /** Their job. */
  qualite: string;
}

function declaration({ nom, naissance, piece, contrat, poste, sortie }: EmployeCourant): string {
  // Optional parts carry their own leading comma, so a missing birth date or identity number
  // leaves no stray punctuation: "{nom}{piece}" still reads well.
  const valeurs = {
    nom,
    naissance: naissance ? traduire(", né(e) le {date}", { date: dateLongue(naissance) }) : "",
    piece: piece ? traduire(", titulaire de la pièce d’identité n° {numero}", { numero: piece }) : "",
    debut: dateLongue(contrat.debut),
    poste,
    contrat: TYPES_CONTRAT[contrat.type],
  };
  // Only the past form has an end date, taken from the departure.
  return sortie
    ? traduire(
        "{nom}{naissance}{piece}, a été employé(e) au sein de notre établissement du {debut} au {fin}, en qualité de {poste}, sous contrat {contrat}.",
        { ...valeurs, fin: dateLongue(sortie.date) },
      )
    : traduire(
        "{nom}{naissance}{piece}, est employé(e) au sein de notre établissement depuis le {debut}, en qualité de {poste}, sous contrat {contrat}.",
        valeurs,
      );
}

/** That somebody works here; once their departure is recorded, that they did. `jour`: the day of issue. */
export function htmlAttestationTravail(
  employe: EmployeCourant,
  { nom, qualite }: Signataire,
  reglages: Reglages,
  jour: Jour,
): string {
  const titre = employe.sortie ? traduire("CERTIFICAT DE TRAVAIL") : traduire("ATTESTATION DE TRAVAIL");
  const ouverture = traduire("Je soussigné(e), {nom}, {qualite} de {etablissement}, atteste que :", {
    nom,
    qualite,
    etablissement: reglages.nom,
  });
  // The release from obligations is stated only for someone who has left.
  const fin = [
    ...(employe.sortie ? [traduire("Il (elle) nous quitte libre de tout engagement.")] : []),
    traduire("En foi de quoi, la présente lui est délivrée pour servir et valoir ce que de droit."),
  ];
  // Without a town in the settings, an ellipsis holds its place.
  const lieu = traduire("Fait à {ville}, le {date}", {
    ville: reglages.ville || "…",
    date: dateLongue(jour),
  });
  // Escaping happens here on whole sentences; escaping a name earlier would show its entities on
  // paper.
  return [
    enteteRh(reglages),
    `<h1>${h(titre)}</h1>`,
    `<div class="texte"><p>${h(ouverture)}</p><p><b>${h(declaration(employe))}</b></p>`,
    `${fin.map((phrase) => `<p>${h(phrase)}</p>`).join("")}</div>`,
    signatureRh(lieu, joindre(nom, qualite)),
  ].join("\n");
}
