/*
 * Lists the Z reports, newest number first, and lets a user with the right close the day from the
 * same card. The day to close comes from the address, from the recent days or from the clock, and
 * decides whether the closing window is open on arrival. A row opens the report in a side panel,
 * while a successful closing comes back through annoncer, which prints and notifies. The two
 * windows have separate states, so each one opens and closes without touching the other.
 */
import { FileCheck2, LockKeyhole } from "lucide-react";
import { useMemo, useState } from "react";
import { useSearchParams } from "react-router";
import { useDroit } from "@/core/access/session";
import type { RapportZ } from "@/core/data/documents/caisse";
import type { Jour } from "@/core/data/documents/formes";
import { useListes } from "@/core/data/useListes";
import { useVersionsEcartees } from "@/core/data/useVersionsEcartees";
import { useMaintenant } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { jourCommercial } from "@/core/settings/dates";
import { lireJour } from "@/core/settings/jours";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { LienEtapeCloture } from "@/dialogs/till/EtapeCloture";
import { etapesCloture, journeesRecentes } from "@/domain/till/journeesCloture";
import { numeroZ } from "@/domain/till/rapportZ";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Tableau } from "@/ui/table/Tableau";
import { colonnesRapportsZ } from "./colonnesRapportsZ";
import { FenetreCloturerJournee } from "./FenetreCloturerJournee";
import { FenetreRapportZ } from "./FenetreRapportZ";
import { imprimerRapportZ, lienRapportZ } from "./papierRapportZ";

/** The day that somebody came to close, else the last one that waits. */
function useJourAttendu(): { jour: Jour; demande: boolean } {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  const [adresse] = useSearchParams();
  // The day is the business day of the establishment, worked out from a clock hook so that it can
  // move on while the tab stays open.
  const aujourdhui = jourCommercial(useMaintenant(60_000));
  const demande = lireJour(adresse.get("cloturer") ?? "", aujourdhui);
  const attendu = journeesRecentes(donnees, aujourdhui, reglages).find(({ etat }) => etat === "aCloturer");
  // The day asked for in the address wins, then the first recent day whose state is "aCloturer",
  // then today. With a request in the address, jour is that day, so the check of the steps below
  // concerns the requested day and not the waiting one.
  const jour = demande ?? attendu?.jour ?? aujourdhui;
  // Once the report is filed, the address asks for nothing more.
  return { jour, demande: !!demande && etapesCloture(donnees, jour, reglages).includes("rapportZ") };
}

/**
 * The revision is part of the key because the table mixes current reports with set-aside versions,
 * which can share an _id; on the id alone two rows could get the same key.
 */
const cle = ({ _id, _rev }: RapportZ) => `${_id} ${_rev}`;

export function OngletRapportsZ() {
  const { rapportsZ, utilisateurs } = useListes();
  // Their number belongs to another device's report: printed all the same, they are still shown.
  const ecartes = useVersionsEcartees("rapport_z", rapportsZ, "rapport_z");
  // Holds the report object itself and not its id, so the panel goes on showing the version that
  // was clicked even if the lists change meanwhile.
  const [ouvert, setOuvert] = useState<RapportZ>();
  const { jour, demande } = useJourAttendu();
  const peutCloturer = useDroit("rapports.cloture");
  // Read at the first render only: arriving with a valid request opens the window at once, but a
  // later change of the address neither opens nor closes it. Without the right it starts closed.
  const [cloture, setCloture] = useState(demande && peutCloturer);
  // The spread makes a new array before sorting, since sort works in place and would otherwise
  // reorder the shared list. Reports 11, 13 and 12 come out as 13, 12, 11; on equal numbers the
  // current report stays ahead of the set-aside one.
  const lignes = useMemo(
    () => [...rapportsZ, ...ecartes].sort((a, b) => b.numero - a.numero),
    [rapportsZ, ecartes],
  );
  // The set compares by object identity, which works because the rows hold the very objects of
  // ecartes, not copies.
  const colonnes = useMemo(() => colonnesRapportsZ(utilisateurs, new Set(ecartes)), [utilisateurs, ecartes]);

  // Runs once the closing window hands over the new report. The explicit false prints it as the
  // original and not as a duplicate, and the notification doesn't wait for the printing to end.
  const annoncer = (rapport: RapportZ) => {
    setCloture(false);
    imprimerRapportZ(rapport, false);
    notifier(traduire("Journée clôturée"), {
      detail: numeroZ(rapport.numero),
      lien: { libelle: traduire("Envoyer sur WhatsApp"), href: lienRapportZ(rapport) },
    });
  };

  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        icone={FileCheck2}
        titre={traduire("Rapports Z")}
        repete
        className="max-sm:py-1.5!"
        aide={traduire(
          "Clôtures numérotées : ventes, TVA, modes de paiement, tickets et caisses depuis la clôture précédente",
        )}
        actions={
          <>
            <LienEtapeCloture jour={jour} ici="rapportZ" />
            {peutCloturer && (
              <Bouton variante="principal" icone={LockKeyhole} onClick={() => setCloture(true)}>
                {traduire("Clôturer la journée")}
              </Bouton>
            )}
          </>
        }
      />
      <Tableau
        libelle={traduire("Rapports Z")}
        colonnes={colonnes}
        lignes={lignes}
        cle={cle}
        onOuvrir={setOuvert}
        vide={
          <EtatVide
            icone={FileCheck2}
            titre={traduire("Aucun rapport Z")}
            description={traduire(
              "En fin de service, un responsable clôture la journée : le rapport Z numéroté fige les ventes et s'imprime pour la comptabilité.",
            )}
          />
        }
      />
      {ouvert && <FenetreRapportZ rapport={ouvert} onFermer={() => setOuvert(undefined)} />}
      {cloture && <FenetreCloturerJournee onFermer={() => setCloture(false)} onCloturee={annoncer} />}
    </CadreCarte>
  );
}
