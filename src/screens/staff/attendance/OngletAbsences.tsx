/*
 * Splits the active absences around today into two lists and shows them with the paid leave
 * balances and the late arrivals. The parent supplies ouvrir, which opens the forms for a new
 * absence or a late arrival, while cancelling is done in the row itself. The three components each
 * read the staff data through usePersonnel, so the lists and balances are derived from it at
 * render and no copy is kept in local state.
 */
import { CalendarCheck, CalendarPlus, X } from "lucide-react";
import { useMemo } from "react";
import type { Absence } from "@/core/data/documents/personnel";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { dateCourte } from "@/core/settings/fuseaux";
import { comparerTextes, joindre } from "@/core/settings/textes";
import { type SoldeConges, soldeConges } from "@/domain/staff/conges";
import { type EmployeCourant, fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { absencesActives } from "@/domain/staff/employes";
import { NATURES_ABSENCE } from "@/domain/staff/libellesPersonnel";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide, TexteVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { useEcriture } from "@/ui/forms/useEcriture";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { annulerAbsence } from "@/writers/staff/personnel";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { usePersonnel } from "../usePersonnel";
import { CarteRetards } from "./CarteRetards";
import { LigneEmploye } from "./LigneEmploye";

/**
 * Upper limit on the rows of the past list. Current and coming absences have no such limit.
 */
const MAX_PASSEES = 30;

/** Leave that is left, who is away or will be, and who came late. */
export function OngletAbsences({ ouvrir }: ProprietesOnglet) {
  const { donnees, actifs, aujourdhui } = usePersonnel();
  // Cancellations are stored beside the absences, so both collections are needed to know which
  // ones still count. Both lists below start from this result.
  const actives = absencesActives(donnees.absences, donnees.annulationsAbsences);
  // An absence is sorted by its last day, not its first: one that ends today still belongs here,
  // and one that ended yesterday is past. The filter makes a new array, so the sort leaves actives
  // in its own order.
  const aVenir = actives.filter(({ au }) => au >= aujourdhui).sort((a, b) => comparerTextes(a.du, b.du));
  // The strict comparison is the exact opposite of the one above, so no absence falls in both
  // lists or in neither. The cut keeps the first thirty in the order that absencesActives
  // returned.
  const passees = actives.filter(({ au }) => au < aujourdhui).slice(0, MAX_PASSEES);
  return (
    <>
      <div className="grid items-start gap-4 lg:grid-cols-2">
        <CadreCarte>
          <EnteteCarte
            titre={traduire("En cours et à venir")}
            actions={
              <Bouton
                variante="principal"
                icone={CalendarPlus}
                disabled={!actifs.length}
                onClick={() => ouvrir({ genre: "absence" })}
              >
                {traduire("Nouvelle absence ou congé")}
              </Bouton>
            }
          />
          {aVenir.length ? (
            <Absences absences={aVenir} />
          ) : (
            <EtatVide icone={CalendarCheck} titre={traduire("Aucune absence prévue")} />
          )}
        </CadreCarte>
        <Soldes />
      </div>
      <CarteRetards onOuvrir={(retard) => ouvrir({ genre: "retard", retard })} />
      {passees.length > 0 && (
        <CadreCarte>
          <EnteteCarte titre={traduire("Passées")} />
          <Absences absences={passees} />
        </CadreCarte>
      )}
    </>
  );
}

/**
 * A balance with just enough of the employee to name the row and give it a key.
 */
type LigneSolde = SoldeConges & Pick<EmployeCourant, "id" | "nom">;

/**
 * Kept outside the component so that the table gets the same array at each render. The titles are
 * translated once, when the module loads.
 */
const COLONNES: readonly Colonne<LigneSolde>[] = [
  { cle: "employe", titre: traduire("Employé"), cellule: ({ nom }) => nom },
  {
    cle: "acquis",
    titre: traduire("Acquis"),
    cellule: ({ acquis }) => texteDecimal(acquis),
    droite: true,
    largeur: 5,
  },
  { cle: "pris", titre: traduire("Pris"), cellule: ({ pris }) => pris, droite: true, largeur: 4 },
  {
    cle: "solde",
    titre: traduire("Solde"),
    // A balance below zero means more days taken than earned, and it turns to the alert colour;
    // exactly zero keeps the normal one.
    cellule: ({ solde }) => <b className={solde < 0 ? "text-alerte" : undefined}>{texteDecimal(solde)}</b>,
    droite: true,
    largeur: 5,
    carte: "valeur",
  },
];

const cle = ({ id }: LigneSolde) => id;

function Soldes() {
  const personnel = usePersonnel();
  // One row for each active employee, in the order of actifs. The balances are worked out again
  // when usePersonnel hands back a different object, not at each render of the card.
  const lignes = useMemo(
    () =>
      personnel.actifs.map((employe) => ({
        id: employe.id,
        nom: employe.nom,
        ...soldeConges(personnel.donnees, employe, personnel),
      })),
    [personnel],
  );
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        titre={traduire("Soldes de congés payés")}
        sousTitre={traduirePluriel(
          personnel.reglages.congesParMois,
          "{n} jour par mois de service",
          "{n} jours par mois de service",
        )}
      />
      <Tableau
        libelle={traduire("Soldes de congés payés")}
        colonnes={COLONNES}
        lignes={lignes}
        cle={cle}
        vide={<TexteVide>{traduire("Aucun employé en poste.")}</TexteVide>}
      />
    </CadreCarte>
  );
}

/**
 * Serves both the current and the past list. The writing state is taken once for the whole list,
 * so while a write is under way the cancel button of each row in it is disabled.
 */
function Absences({ absences }: { absences: readonly Absence[] }) {
  const { donnees, aujourdhui } = usePersonnel();
  const { occupe, ecrire } = useEcriture();
  const fiches = fichesEmployes(donnees);
  return (
    <ul className="divide-y divide-trait">
      {absences.map(({ _id, employeId, nature, du, au, jours, payee, motif }) => {
        // An absence can outlive the file it points to: the row then shows "?" and can still be
        // cancelled. The same name goes into the notification.
        const nom = fiches.get(employeId)?.nom ?? "?";
        const { libelle, ton } = NATURES_ABSENCE[nature];
        // The notification waits for the write, so a cancellation that fails does not announce
        // success. It is handed to ecrire uncalled, which lets the hook run it and drive occupe.
        const annuler = async () => {
          await annulerAbsence(_id, auteurCourant());
          notifier(traduire("Absence annulée"), { detail: nom });
        };
        // A single day shows one date, a longer absence shows both ends with an arrow. The "En
        // cours" badge counts the first and last day as part of the absence, so an absence of
        // today alone carries it.
        return (
          <LigneEmploye
            key={_id}
            employeId={employeId}
            nom={nom}
            detail={joindre(
              du === au ? dateCourte(du) : `${dateCourte(du)} → ${dateCourte(au)}`,
              traduirePluriel(jours, "{n} jour ouvrable", "{n} jours ouvrables"),
              motif,
            )}
          >
            <Pastille ton={ton}>{libelle}</Pastille>
            {!payee && <Pastille ton="alerte">{traduire("Non payée")}</Pastille>}
            {du <= aujourdhui && aujourdhui <= au && (
              <Pastille point ton="info">
                {traduire("En cours")}
              </Pastille>
            )}
            <BoutonIcone
              icone={X}
              libelle={traduire("Annuler cette absence")}
              disabled={occupe}
              onClick={() => void ecrire(annuler)}
            />
          </LigneEmploye>
        );
      })}
    </ul>
  );
}
