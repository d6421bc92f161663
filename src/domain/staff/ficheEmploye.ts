/** What is entered of an employee, and what is kept of it. */
import type { FicheEmploye } from "@/core/data/documents/personnel";
import { traduire } from "@/core/i18n/traduire";

export const MAX_PERSONNES_A_CHARGE = 20;

export const nouvelEmploye = (jour: string): FicheEmploye => ({
  nom: "",
  poste: "",
  contrat: { type: "cdi", debut: jour },
  salaire: { montant: 0, periode: "mois" },
  paiement: { mode: "especes" },
});

const texte = (valeur: string | undefined): string | undefined => valeur?.trim() || undefined;

/** Only the fields of a record, without those left blank. */
export function normaliserFicheEmploye(fiche: FicheEmploye): FicheEmploye {
  const { contrat, salaire, paiement, urgence, retenues, sortie } = fiche;
  const prevenir = texte(urgence?.nom) || texte(urgence?.telephone);
  return {
    nom: fiche.nom.trim(),
    poste: fiche.poste.trim(),
    telephone: texte(fiche.telephone),
    email: texte(fiche.email),
    adresse: texte(fiche.adresse),
    naissance: texte(fiche.naissance),
    piece: texte(fiche.piece),
    cnps: texte(fiche.cnps),
    urgence: prevenir
      ? {
          nom: urgence?.nom.trim() ?? "",
          telephone: urgence?.telephone.trim() ?? "",
          lien: texte(urgence?.lien),
          adresse: texte(urgence?.adresse),
        }
      : undefined,
    contrat: {
      type: contrat.type,
      debut: contrat.debut,
      fin: texte(contrat.fin),
      essaiFin: texte(contrat.essaiFin),
    },
    salaire: { montant: Math.max(0, Math.round(salaire.montant)), periode: salaire.periode },
    paiement: paiement && { mode: paiement.mode, numero: texte(paiement.numero) },
    personnesACharge: fiche.personnesACharge,
    utilisateurId: texte(fiche.utilisateurId),
    retenues: retenues
      ?.map(({ libelle, montant }) => ({ libelle: libelle.trim(), montant: Math.round(montant) }))
      .filter(({ libelle, montant }) => libelle && montant > 0),
    note: texte(fiche.note),
    sortie: sortie && { date: sortie.date, motif: sortie.motif.trim() },
  };
}

export type ChampManquant = "nom" | "poste" | "debut" | "fin" | "salaire";

/** What a record can't do without, by field. */
export function manquesFicheEmploye({
  nom,
  poste,
  contrat,
  salaire,
}: FicheEmploye): Partial<Record<ChampManquant, string>> {
  return {
    ...(!nom.trim() && { nom: traduire("le nom") }),
    ...(!poste.trim() && { poste: traduire("le poste") }),
    ...(!contrat.debut && { debut: traduire("la date d’embauche") }),
    ...(contrat.type === "cdd" && !contrat.fin && { fin: traduire("la fin du contrat") }),
    ...(salaire.montant <= 0 && contrat.type !== "stage" && { salaire: traduire("le salaire") }),
  };
}
