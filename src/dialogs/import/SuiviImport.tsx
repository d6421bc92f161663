/*
 * Follows an import while it runs, then sums up what came of it, with the buttons that suit each
 * moment. The body and the footer both subscribe to the store importation.etat, and the `occupe`
 * flag separates a running entry from a stopped one. A line is either in, refused or not yet
 * handled; the last group is the total less the other two, and it is what can be taken up again.
 */
import { CircleCheck } from "lucide-react";
import { useEffect } from "react";
import { useStore } from "zustand";
import { vocabulaireSecteur } from "@/core/access/tables/secteurs";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import { garderSession } from "@/core/device/verrouillageInactivite";
import { traduire } from "@/core/i18n/traduire";
import { compterEntiers, formaterEntier } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { BarreAvancement } from "@/ui/blocks/BarreAvancement";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import type { Importation } from "./genresImport";
import type { SuiteImport } from "./useImport";

/**
 * Limits the refusals that are listed; the heading above them still gives their full number.
 */
const REFUS_MONTRES = 8;

interface Proprietes {
  importation: Importation;
  occupe: boolean;
}

/** How far the entry has come, then what is in and what isn't. */
export function SuiviImport({ importation, occupe }: Proprietes) {
  // Subscribing here redraws the progress as the store moves, without the parent taking part.
  const { total, faits, refuses } = useStore(importation.etat);
  const { modules, secteur } = useReglagesCourants();
  const { nom } = useStationsCourantes();
  // A long entry ends when nobody looks: what it came to is still there to read.
  useEffect(() => garderSession({ montrer: true }), []);
  // The hooks stand above this early return, so their number stays the same when the entry ends.
  if (occupe) {
    // A refused line counts as handled. With 40 lines in and 5 refused out of 100, the bar stands
    // at 45.
    const traites = faits + refuses.length;
    const avancement = traduire("Import en cours… {fait} sur {total}", {
      fait: formaterEntier(traites),
      total: formaterEntier(total),
    });
    return (
      <div className="py-6">
        <p role="status" className="chiffres mb-2 font-medium">
          {avancement}
        </p>
        <BarreAvancement libelle={traduire("Import")} fait={traites} total={total} />
      </div>
    );
  }

  // `bilan` is optional on an import, so the defaults apply to one that has none. It is called
  // while rendering and has no subscription here.
  const { categories = 0, stations = [], stock = 0, stockAttendu = 0 } = importation.bilan?.() ?? {};
  // With 100 lines, 40 in and 5 refused, 55 are left. They are neither in nor refused, and get a
  // notice of their own below.
  const restantes = total - faits - refuses.length;
  // Each notice appears when its own count is above zero. The one on where orders go also needs
  // the restaurant module, and takes the stations from the same `bilan` as the categories.
  return (
    <>
      <div className="flex items-start gap-3 py-2">
        {faits > 0 && <CircleCheck className="size-6 text-succes" />}
        <div>
          <p className="text-lg font-semibold">
            {compterEntiers(faits, "{n} ligne importée", "{n} lignes importées")}
          </p>
          <p className="text-petit text-encre-2">
            {joindre(
              categories > 0 && compterEntiers(categories, "{n} catégorie créée", "{n} catégories créées"),
              stock > 0 &&
                compterEntiers(stock, "stock de départ de {n} article", "stock de départ de {n} articles"),
            )}
          </p>
        </div>
      </div>
      {categories > 0 && modules.includes("restauration") && (
        <Encart>
          {traduire(
            "Les commandes des nouvelles catégories partent ici : {stations}. Pour en changer, ouvrez « Catégories » dans « {rubrique} ».",
            { stations: stations.map(nom).join(", "), rubrique: vocabulaireSecteur(secteur).carte },
          )}
        </Encart>
      )}
      {restantes > 0 && (
        <Encart ton="alerte">
          {compterEntiers(
            restantes,
            "{n} ligne n’est pas encore importée : reprenez, ou choisissez plus tard le même fichier.",
            "{n} lignes ne sont pas encore importées : reprenez, ou choisissez plus tard le même fichier.",
          )}
        </Encart>
      )}
      {stockAttendu > 0 && (
        <Encart ton="alerte">
          {compterEntiers(
            stockAttendu,
            "Le stock de départ de {n} article n’est pas encore enregistré.",
            "Le stock de départ de {n} articles n’est pas encore enregistré.",
          )}
        </Encart>
      )}
      {refuses.length > 0 && (
        <Encart ton="danger">
          <p className="font-semibold">
            {compterEntiers(refuses.length, "{n} ligne refusée", "{n} lignes refusées")}
          </p>
          <ul className="mt-1 flex flex-col gap-1">
            {refuses.slice(0, REFUS_MONTRES).map(({ element: { ligne }, motif }) => (
              <li key={ligne}>{traduire("Ligne {n} : {message}", { n: ligne, message: motif })}</li>
            ))}
          </ul>
        </Encart>
      )}
    </>
  );
}

/**
 * The footer takes the whole suite because its buttons act on it, where the body just reads the
 * import.
 */
interface ProprietesPied {
  suite: SuiteImport;
  importation: Importation;
  onFermer: () => void;
}

/** Stops the entry; once it has stopped, what is left can be taken up again and what was refused mended. */
export function PiedImport({ suite, importation, onFermer }: ProprietesPied) {
  const { total, faits, refuses } = useStore(importation.etat);
  // While the entry runs, stopping it is the one action offered, so neither a resumption nor a
  // correction can begin on top of it.
  if (suite.occupe) return <Bouton onClick={importation.arreter}>{traduire("Arrêter")}</Bouton>;
  // Waiting opening stocks count as something left even when the lines are done: 20 out of 20 in,
  // with 3 stocks awaited, still offers to resume. Refused lines don't count, since they are to be
  // corrected. Without `bilan` the chain gives undefined, hence false.
  const reste = total - faits - refuses.length > 0 || !!importation.bilan?.().stockAttendu;
  // The main style goes to the likeliest next step: resuming when something is left, otherwise
  // finishing, even if some lines were refused.
  return (
    <>
      {refuses.length > 0 && (
        <Bouton onClick={suite.revoir}>{traduire("Corriger les lignes refusées")}</Bouton>
      )}
      <Bouton variante={reste ? "secondaire" : "principal"} onClick={onFermer}>
        {traduire("Terminé")}
      </Bouton>
      {reste && (
        <Bouton variante="principal" onClick={suite.reprendre}>
          {traduire("Reprendre")}
        </Bouton>
      )}
    </>
  );
}
