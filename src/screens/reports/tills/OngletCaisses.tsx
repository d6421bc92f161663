/*
 * Presents the tills of a business day: a band of totals, a line about synchronisation and one
 * card per session. suiviCaisses works out all the figures from the shared lists and the limits of
 * the day, and the sessions it returns feed the cards. A timer renders the tab again at intervals,
 * so open tills keep ageing even when no data arrives. EtatDirect follows the replication state
 * separately and affects none of the figures.
 */
import { Banknote, CloudOff, LockOpen, Scale, Wallet } from "lucide-react";
import { useStore } from "zustand";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEntier, formaterMontant } from "@/core/settings/formats";
import { couleurEcart, texteEcart } from "@/dialogs/till/BilanCaisse";
import { suiviCaisses } from "@/domain/reports/suiviCaisses";
import { etatReplication } from "@/replication/etatReplication";
import { CadreCarte, PointPulse } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { CarteCaisse } from "./CarteCaisse";

/**
 * Half a minute: the cards show durations in minutes, so a shorter interval would mostly redraw
 * the same text.
 */
const RAFRAICHISSEMENT_CAISSES_MS = 30_000;

/** The tills of a business day, as they stand now. */
export function OngletCaisses({ debut, fin, enCours, gardeDepuis }: ProprietesOnglet) {
  const donnees = useListes();
  // One reading of the clock is handed to all the cards, so their durations and day comparisons
  // refer to the same instant.
  const maintenant = useMaintenant(RAFRAICHISSEMENT_CAISSES_MS);
  const suivi = suiviCaisses(donnees, { debut, fin, enCours, gardeDepuis });
  // encaisse and ecart may be undefined, which is shown as a dash and must stay distinct from 0, a
  // real result. anterieur is the part of the takings that belongs to a till opened before this
  // day; when it is zero or absent the general caption is used.
  const { bilans, ouvertes, encaisse, anterieur, tiroirs, ecart, mouvements } = suivi;
  // bilans holds open and closed sessions together: 7 sessions with 2 open leave 5 closed.
  const closes = bilans.length - ouvertes;
  return (
    <>
      <BandeauChiffres libelle={traduire("Chiffres des caisses")}>
        <Indicateur
          accent={ouvertes > 0}
          libelle={traduire("Caisses ouvertes")}
          valeur={formaterEntier(ouvertes)}
          detail={traduirePluriel(closes, "{n} clôturée", "{n} clôturées")}
          icone={LockOpen}
        />
        <Indicateur
          libelle={traduire("Total encaissé")}
          valeur={encaisse === undefined ? "—" : formaterMontant(encaisse)}
          detail={
            anterieur
              ? traduire("Dont {montant} d’une caisse ouverte avant ce jour", {
                  montant: formaterMontant(anterieur),
                })
              : traduire("Toutes les caisses de la journée")
          }
          icone={Wallet}
        />
        <Indicateur
          libelle={traduire("Espèces dans les tiroirs")}
          valeur={formaterMontant(tiroirs)}
          detail={traduire("Attendues dans les caisses ouvertes")}
          icone={Banknote}
        />
        <Indicateur
          libelle={traduire("Écart des clôtures")}
          valeur={
            ecart === undefined ? "—" : <span className={couleurEcart(ecart)}>{texteEcart(ecart)}</span>
          }
          detail={traduirePluriel(mouvements, "{n} mouvement d'espèces", "{n} mouvements d'espèces")}
          icone={Scale}
        />
      </BandeauChiffres>
      <EtatDirect />
      {bilans.length === 0 ? (
        <CadreCarte>
          <EtatVide
            icone={Banknote}
            titre={traduire("Aucune caisse ce jour")}
            description={traduire("Les caisses apparaissent ici dès leur ouverture.")}
          />
        </CadreCarte>
      ) : (
        <div className="grid items-start gap-4 *:min-w-0 lg:grid-cols-2">
          {bilans.map((bilan) => (
            <CarteCaisse
              key={bilan.session._id}
              bilan={bilan}
              maintenant={maintenant}
              gardeDepuis={gardeDepuis}
            />
          ))}
        </div>
      )}
    </>
  );
}

/** Whether the tills of the other devices are up to date here. */
function EtatDirect() {
  // Selects a single field, so other changes in the replication store do not render this line
  // again.
  const sync = useStore(etatReplication, (etat) => etat.sync);
  // In this state nothing is said, as neither the live message nor the offline one would apply.
  if (sync === "local") return null;
  // Only these two states count as live. Any other value falls through to the warning, so a state
  // added later would be reported as possibly out of date until it is listed here.
  return sync === "connecte" || sync === "relais" ? (
    <p className="flex items-center gap-2.5 text-petit text-encre-2">
      <PointPulse />
      {traduire("En direct : les caisses des autres postes arrivent par la synchronisation.")}
    </p>
  ) : (
    <p className="flex items-center gap-2.5 text-petit text-alerte">
      <CloudOff className="size-4 shrink-0" />
      {traduire("Hors ligne : les caisses des autres postes ne sont peut-être pas à jour.")}
    </p>
  );
}
