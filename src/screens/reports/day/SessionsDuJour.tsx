/*
 * Shows the till sessions of the day in a table: who held the till, from when to when, the opening
 * float and the difference. The rows come from `suiviCaisses`, run on the local lists with the
 * bounds of the tab. The button in the header leads to the tills tab through `aller`, and appears
 * only when there are rows.
 */
import { Banknote } from "lucide-react";
import { useMemo } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { EtatCaisse } from "@/dialogs/till/EtatCaisse";
import { suiviCaisses } from "@/domain/reports/suiviCaisses";
import type { BilanSession } from "@/domain/till/bilanSession";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import type { ProprietesOnglet } from "../proprietesOnglet";

/**
 * A function and not a constant, because the cells need the users and `gardeDepuis`. Its caller
 * memoises the result on those two values, so a cell that needs another one must add it to the
 * dependencies too.
 */
const colonnes = (
  utilisateurs: Collections["utilisateurs"],
  gardeDepuis: string | undefined,
): readonly Colonne<BilanSession>[] => [
  {
    cle: "caissier",
    titre: traduire("Caissier"),
    cellule: ({ session }) => nomUtilisateur({ utilisateurs }, session.caissierId),
  },
  {
    cle: "horaires",
    titre: traduire("Horaires"),
    // A session without a closing shows "…" in place of its end.
    cellule: ({ session, fermeture }) =>
      `${formaterHeure(session.creeLe)} → ${fermeture ? formaterHeure(fermeture.creeLe) : "…"}`,
    largeur: 8.5,
    carte: "sousTitre",
  },
  { cle: "fond", titre: traduire("Fond"), montant: ({ session }) => session.fondInitial, largeur: 7 },
  {
    cle: "ecart",
    titre: traduire("Écart"),
    cellule: (bilan) => <EtatCaisse bilan={bilan} gardeDepuis={gardeDepuis} />,
    droite: true,
    largeur: 11,
    carte: "valeur",
  },
];

/**
 * Kept outside the component so that the table gets the same function at each render.
 */
const cle = ({ session }: BilanSession) => session._id;

export function SessionsDuJour({ debut, fin, gardeDepuis, aller }: ProprietesOnglet) {
  const donnees = useListes();
  const { utilisateurs } = donnees;
  // `enCours` is fixed to false here, even while the day is running: the flag of the tab is not
  // passed on.
  const { bilans } = suiviCaisses(donnees, { debut, fin, enCours: false, gardeDepuis });
  // The `useMemo` inside the JSX is still a hook: it has to run at each render, so no early return
  // or condition may come before it.
  return (
    <CadreCarte className="overflow-clip">
      <EnteteCarte
        icone={Banknote}
        titre={traduire("Sessions de caisse")}
        aide={traduire("Ouvertures, clôtures et écarts")}
        actions={bilans.length > 0 && <Bouton onClick={() => aller("caisses")}>{traduire("Détail")}</Bouton>}
      />
      <Tableau
        libelle={traduire("Sessions de caisse")}
        colonnes={useMemo(() => colonnes(utilisateurs, gardeDepuis), [utilisateurs, gardeDepuis])}
        lignes={bilans}
        cle={cle}
        vide={<EtatVide icone={Banknote} titre={traduire("Aucune session ce jour")} />}
      />
    </CadreCarte>
  );
}
