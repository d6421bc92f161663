/*
 * Lists the guests with a recorded arrival for a chosen month, marks those whose identity is
 * incomplete and prints the register. Stays are filtered and sorted into rows that already carry
 * the room name, and these same rows go to the table, the count of incomplete sheets and the
 * printer. A press on a row opens the stay, where the identity can be completed. moisComplet is
 * shared with the lodging report to decide on the notice about missing history.
 */
import { BookUser, Printer } from "lucide-react";
import { useMemo, useState } from "react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterArriveeDepart, jourLocal, premierJourGarde } from "@/core/settings/dates";
import { nomMois } from "@/core/settings/fuseaux";
import { decalerMois, moisDe } from "@/core/settings/jours";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { comparerTextes } from "@/core/settings/textes";
import { imprimerRegistreVoyageurs } from "@/devices/pages/papiersVoyageurs";
import { identiteIncomplete } from "@/domain/bookings/sejourSaisi";
import type { SejourSuivi } from "@/domain/bookings/sejours";
import { AvisHistorique } from "@/ui/blocks/AvisHistorique";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { FinDeLigne } from "@/ui/blocks/LigneOnglets";
import { Pastille } from "@/ui/blocks/Pastille";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import type { ProprietesOnglet } from "./proprietesOnglet";
import { useSejours } from "./useSejours";

/** Stays are kept since the month before this one, whatever else the device forgets. */
export const moisComplet = (mois: string, aujourdhui: string): boolean => {
  // The first day the device still holds; when there is none, nothing counts as cut off.
  const premier = premierJourGarde();
  // Months and days compare as text, which works only with padded, year-first values. With today
  // at 2024-05-10, 2024-04 passes at once. 2024-03 passes if its first day is still held: a first
  // kept day of 2024-03-01 is enough, but 2024-03-15 gives false, since the start of the month is
  // gone.
  return mois >= decalerMois(moisDe(aujourdhui), -1) || !premier || `${mois}-01` >= premier;
};

/**
 * The room name is resolved beforehand because the columns are defined outside the component and
 * can't call the hook that knows it.
 */
interface Ligne {
  sejour: SejourSuivi;
  chambre: string;
}

/**
 * Built once when the module loads, so the table receives the same array at each render. The
 * titles are translated at that moment, the texts inside cells when they are drawn.
 */
const COLONNES: readonly Colonne<Ligne>[] = [
  { cle: "numero", titre: traduire("N°"), cellule: ({ sejour }) => sejour.numero, largeur: 5.5 },
  {
    cle: "client",
    titre: traduire("Client"),
    cellule: ({ sejour }) => <span className="font-medium">{sejour.client.nom}</span>,
    tri: ({ sejour }) => sejour.client.nom,
    carte: "titre",
  },
  {
    cle: "piece",
    titre: traduire("Pièce d’identité"),
    // A stay may have no voyageur yet; the empty object lets it be tested like the others. The
    // number of the document is shown only once the whole identity is complete, so a sheet with a
    // number but another gap still reads as to be completed.
    cellule: ({ sejour: { voyageur = {} } }) =>
      identiteIncomplete(voyageur) ? (
        <span className="text-alerte">{traduire("À compléter")}</span>
      ) : (
        <span className="chiffres">{voyageur.numeroPiece}</span>
      ),
  },
  {
    cle: "nationalite",
    titre: traduire("Nationalité"),
    cellule: ({ sejour }) => sejour.voyageur?.nationalite,
    // Gives undefined when the nationality isn't known; the sort of the table receives it as it
    // is.
    tri: ({ sejour }) => sejour.voyageur?.nationalite,
  },
  {
    cle: "chambre",
    titre: traduire("Chambre"),
    cellule: ({ chambre }) => chambre,
    carte: "valeur",
    largeur: 6,
  },
  {
    cle: "arrivee",
    titre: traduire("Arrivée"),
    // Rows exist only for stays with arriveLe, so the planned time is a fallback that the optional
    // type asks for.
    cellule: ({ sejour }) => formaterArriveeDepart(sejour.arriveLe ?? sejour.arrivee),
    // Sorts on the stored instant and not on the formatted text, which would order by the day's
    // number first.
    tri: ({ sejour }) => sejour.arriveLe,
    largeur: 11,
  },
  {
    cle: "depart",
    titre: traduire("Départ"),
    // Stays empty until the guest has left. The planned departure is not put in its place, so a
    // date here means a real departure.
    cellule: ({ sejour }) => sejour.partiLe && formaterArriveeDepart(sejour.partiLe),
    largeur: 11,
  },
];

/** Everybody who arrived in a month, with what the police asks of them. */
export function RegistreVoyageurs({ ouvrir }: ProprietesOnglet) {
  const { donnees, tous, aujourdhui, nomChambre } = useSejours();
  const { nom } = useReglagesCourants();
  const [mois, setMois] = useState(() => moisDe(aujourdhui));
  // Taken out for the memo below: nomChambre is left out of the dependencies, so it is the change
  // of ressources that rebuilds the rows when a room is renamed.
  const { ressources } = donnees;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the names of the rooms are those of the resources
  const lignes = useMemo(
    () =>
      tous
        .filter(({ arriveLe, arrivee }) => arriveLe && moisDe(jourLocal(arrivee)) === mois)
        .sort((a, b) => comparerTextes(a.arriveLe ?? "", b.arriveLe ?? ""))
        .map((sejour): Ligne => ({ sejour, chambre: nomChambre(sejour.chambreId) })),
    [tous, mois, ressources],
  );
  // Uses the same test as the identity column, so the pill counts the rows marked there. Zero
  // hides the pill.
  const aCompleter = lignes.filter(({ sejour }) => identiteIncomplete(sejour.voyageur)).length;
  return (
    <>
      <FinDeLigne>
        {aCompleter > 0 && (
          <Pastille ton="alerte" className="max-sm:hidden">
            {traduirePluriel(aCompleter, "{n} fiche à compléter", "{n} fiches à compléter")}
          </Pastille>
        )}
        <ChoixDate pas="mois" valeur={mois} onChange={setMois} />
        <Bouton
          icone={Printer}
          className="max-lg:ml-auto"
          disabled={!lignes.length}
          onClick={() => imprimerRegistreVoyageurs(nom, nomMois(mois), lignes)}
        >
          <span className="max-sm:sr-only">{traduire("Imprimer le registre")}</span>
        </Bouton>
      </FinDeLigne>
      {!moisComplet(mois, aujourdhui) && <AvisHistorique />}
      <CadreCarte className="overflow-clip">
        <Tableau
          libelle={traduire("Registre des voyageurs")}
          colonnes={COLONNES}
          lignes={lignes}
          cle={({ sejour }) => sejour._id}
          onOuvrir={({ sejour }) => ouvrir({ genre: "sejour", sejourId: sejour._id })}
          vide={
            <EtatVide
              icone={BookUser}
              titre={traduire("Aucune arrivée ce mois-ci")}
              description={traduire("Chaque client arrivé figure au registre, avec sa fiche de police.")}
            />
          }
        />
      </CadreCarte>
    </>
  );
}
