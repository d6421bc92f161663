/*
 * Shows one row per person with grave points, alerts and the amount at stake, as counted by the
 * caller. The component reads the users to put names on the ids, builds the columns around them
 * and passes the rows on unchanged.
 */
import { UsersRound } from "lucide-react";
import { useMemo } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import type { VigilancePersonne } from "@/domain/reports/vigilance";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Montant } from "@/ui/blocks/Montant";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { classes } from "@/ui/theme/classes";

/**
 * Rows are told apart by the person's id, so a person must not appear twice.
 */
const cle = ({ parId }: VigilancePersonne) => parId;

/**
 * The colour is applied above zero only: zeros stay neutral, and the people with something to
 * explain stand out in the column.
 */
const nombre = (valeur: number, couleur: string) => (
  <span className={classes("chiffres", valeur > 0 && couleur)}>{valeur}</span>
);

/**
 * A function and not a constant, because the name cell needs the users to resolve `parId`, which
 * is the one thing a row knows about the person.
 */
const colonnesDe = (utilisateurs: readonly Utilisateur[]): readonly Colonne<VigilancePersonne>[] => [
  {
    cle: "personne",
    titre: traduire("Personne"),
    cellule: ({ parId }) => nomUtilisateur({ utilisateurs }, parId),
  },
  {
    cle: "graves",
    titre: traduire("Graves"),
    cellule: ({ graves }) => nombre(graves, "font-semibold text-danger"),
    droite: true,
    largeur: 6,
  },
  {
    cle: "alertes",
    titre: traduire("Alertes"),
    cellule: ({ alertes }) => nombre(alertes, "text-alerte"),
    droite: true,
    largeur: 6,
  },
  {
    cle: "montant",
    titre: traduire("Montant en jeu"),
    cellule: ({ montant }) => <Montant valeur={montant} />,
    droite: true,
    largeur: 9,
    carte: "valeur",
  },
];

export function VigilanceParPersonne({ lignes }: { lignes: readonly VigilancePersonne[] }) {
  const { utilisateurs } = useListes();
  // New rows leave the columns as they are; they are rebuilt when the array of users is replaced,
  // for instance after a name changes.
  const colonnes = useMemo(() => colonnesDe(utilisateurs), [utilisateurs]);
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        icone={UsersRound}
        titre={traduire("Par personne¦vigilance")}
        sousTitre={traduire("En sept jours, ce qui se répète chez quelqu’un saute aux yeux")}
      />
      <Tableau
        libelle={traduire("Par personne¦vigilance")}
        colonnes={colonnes}
        lignes={lignes}
        cle={cle}
        vide={null}
      />
    </CadreCarte>
  );
}
