import { messageErreur, notifier } from "@/core/device/notifications";
import { langueCourante, texteDecimal, traduire } from "@/core/i18n/traduire";
import { pontSortie } from "./hote";

/** Systems take 255 with the extension. */
const OCTETS_NOM = 200;

/** A name that every system accepts. */
export function nomFichierSur(nom: string, extension = "pdf"): string {
  const propre = nom
    .replace(/[\\/:*?"<>|]+/g, "-")
    .replace(/\s+/g, " ")
    // One that turns the text around would hide the extension.
    .replace(/\p{C}/gu, "")
    .trim();
  const octets = new TextEncoder().encode(propre).slice(0, OCTETS_NOM);
  // The last character may have been cut in two.
  const court = new TextDecoder().decode(octets).replace(/\ufffd$/, "");
  return `${court.trim()}.${extension}`;
}

function telechargerFichier(fichier: Blob, nom: string): void {
  const adresse = URL.createObjectURL(fichier);
  const lien = document.createElement("a");
  lien.href = adresse;
  lien.download = nom;
  document.body.append(lien);
  lien.click();
  lien.remove();
  setTimeout(() => URL.revokeObjectURL(adresse), 2_000);
}

/**
 * Tells whether the file was kept; a notice says how it ended. A browser shows its downloads by itself: only what has an
 * `annonce` is told there too.
 */
export async function enregistrerFichier(fichier: Blob, nom: string, annonce?: string): Promise<boolean> {
  try {
    const pont = await pontSortie();
    const chemin = pont ? await pont.enregistrer(nom, fichier) : nom;
    if (!pont) telechargerFichier(fichier, nom);
    if (chemin && (pont || annonce)) notifier(annonce ?? traduire("Fichier enregistré"), { detail: chemin });
    return !!chemin;
  } catch (erreur) {
    notifier(traduire("Fichier non enregistré"), { ton: "erreur", detail: messageErreur(erreur) });
    return false;
  }
}

const enFichier = (contenu: Blob, nom: string) =>
  new File([contenu], nom, { type: contenu.type || "application/pdf" });

/** False when the user closed the share sheet. */
export async function partagerFichier(fichier: Blob, nom: string, titre: string): Promise<boolean> {
  try {
    await navigator.share({ files: [enFichier(fichier, nom)], title: titre });
    return true;
  } catch (erreur) {
    if (erreur instanceof Error && erreur.name === "AbortError") return false;
    throw erreur;
  }
}

export function partageFichiersPossible(): boolean {
  try {
    return navigator.canShare({ files: [enFichier(new Blob(["x"]), "x.pdf")] });
  } catch {
    return false;
  }
}

/** Separator that the spreadsheets of the language expect. */
const separateurCsv = (): string => (langueCourante() === "en" ? "," : ";");

/** A signed amount with its currency, a percentage or a phone number: a sign and figures, without anything to work out. */
const NOMBRE_SIGNE = /^[+-](?:\p{Sc}|\p{L}{1,4}\s)?\d[\d\s.,]*[\p{L}\p{Sc}%.]{0,5}$/u;

/** A typed text that a spreadsheet would run. */
const estFormule = (texte: string): boolean => /^\s*[=@+\-＝＠＋－]/.test(texte) && !NOMBRE_SIGNE.test(texte);

const celluleCsv = (valeur: string | number): string => {
  const texte =
    typeof valeur === "number" ? texteDecimal(valeur) : estFormule(valeur) ? `'${valeur}` : valeur;
  return `"${texte.replaceAll('"', '""')}"`;
};

export function exporterCsv(nom: string, lignes: readonly (readonly (string | number)[])[]): void {
  const separateur = separateurCsv();
  const texte = lignes.map((ligne) => ligne.map(celluleCsv).join(separateur)).join("\r\n");
  // Spreadsheets read accents right only after a byte-order mark.
  void enregistrerFichier(new Blob([`\ufeff${texte}`], { type: "text/csv;charset=utf-8" }), nom);
}
