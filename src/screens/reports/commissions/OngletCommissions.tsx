/*
 * Shows what each person earned over a chosen period, with totals, an export and a table. The
 * period becomes two instants in the shop's time zone, from which commissionsPeriode works out one
 * entry per person; the entries worth showing feed the table and the file. Tips due come straight
 * from the till movements, without regard to the period. The button of a row opens the window that
 * hands them out.
 */
import { Download, HandCoins, Percent, Scissors, ShoppingBag, UsersRound } from "lucide-react";
import { useMemo, useState } from "react";
import { useDroit } from "@/core/access/session";
import type { Ressource } from "@/core/data/documents/catalogue";
import type { Jour } from "@/core/data/documents/formes";
import { sommeChamp, sommeDe, sommeMontants } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { premierJourGarde } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { heureLocaleVersIso, jourDansFuseau } from "@/core/settings/fuseaux";
import { decalerJour, libelleRaccourci, periodeRaccourci } from "@/core/settings/jours";
import { arrondiQuantite } from "@/core/settings/nombres";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { useCaisse } from "@/dialogs/till/AvecCaisse";
import { type CommissionPersonne, commissionsPeriode, pourboiresDus } from "@/domain/reports/commissions";
import { AvisHistorique } from "@/ui/blocks/AvisHistorique";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { Onglets } from "@/ui/blocks/Onglets";
import { Tableau } from "@/ui/table/Tableau";
import { colonnesCommissions } from "./colonnesCommissions";
import { exporterCommissions } from "./exporterCommissions";
import { FenetreRemettrePourboires } from "./FenetreRemettrePourboires";

/**
 * The order here is the order of the tabs, and the type of the choice is derived from this list.
 */
const PERIODES = ["semaine", "mois", "moisDernier"] as const;

const cle = ({ personne }: CommissionPersonne) => personne._id;

/** What the people of the agenda earned over a week or a month, and their tips. */
export function OngletCommissions() {
  const donnees = useListes();
  const { fuseau } = useReglagesCourants();
  const [choix, setChoix] = useState<(typeof PERIODES)[number]>("mois");
  // The person whose tips are being handed out; undefined keeps the window closed.
  const [aRemettre, setARemettre] = useState<Ressource>();
  const maintenant = useMaintenant(60_000);
  const premier = premierJourGarde(maintenant);
  // The day is taken in the shop's time zone, not the device's, so that both agree on which week
  // or month is running.
  const { du, au } = periodeRaccourci(choix, jourDansFuseau(maintenant, fuseau));
  // Each bound is converted on its own, so a period that crosses a clock change still starts and
  // ends at local midnight.
  const minuit = (jour: Jour) => heureLocaleVersIso(jour, "00:00", fuseau);
  // The end is the midnight of the shifted day: the midnight of au itself would leave out what was
  // earned during that last day.
  const personnes = commissionsPeriode(donnees, minuit(du), minuit(decalerJour(au)), fuseau);

  const { mouvementsCaisse } = donnees;
  // Someone no longer active stays listed while they have services, products or tips in the
  // period, or tips still due from any time. Without the last test, a person who left with unpaid
  // tips would have no row to pay them from.
  const lignes = useMemo(
    () =>
      personnes.filter(
        ({ personne, prestations, produits, pourboires }) =>
          personne.actif ||
          prestations.nombre > 0 ||
          produits.nombre > 0 ||
          pourboires.recus > 0 ||
          pourboiresDus(mouvementsCaisse, personne._id) > 0,
      ),
    [personnes, mouvementsCaisse],
  );
  const caisse = useCaisse();
  // Needs both the right and a till. The hook stands before the && so that it runs on each render.
  const peutRemettre = useDroit("caisse.sortie") && !!caisse;
  // Without peutRemettre, onRemettre is undefined and the actions column is not built at all. The
  // columns are rebuilt when the movements change, so the amounts due follow a handover.
  const colonnes = useMemo(
    () =>
      colonnesCommissions({
        du: (personneId) => pourboiresDus(mouvementsCaisse, personneId),
        onRemettre: peutRemettre ? setARemettre : undefined,
      }),
    [mouvementsCaisse, peutRemettre],
  );

  // Tests personnes, not lignes: this advice is for an agenda with nobody in it. When people exist
  // but none passes the filter, the table shows its own empty state. This return must stay below
  // the hooks above, which have to run on each render.
  if (!personnes.length)
    return (
      <CadreCarte>
        <EtatVide
          icone={UsersRound}
          titre={traduire("Aucune personne dans l’agenda")}
          description={traduire("Ajoutez les personnes et leurs taux de commission dans Gestion › Agenda.")}
        />
      </CadreCarte>
    );

  const prestations = lignes.map((ligne) => ligne.prestations);
  // The total of tips counts a negative balance as zero, so that one person's excess does not hide
  // what another is owed: dues of 12 and -5 give 12, not 7. It may add up all personnes, since
  // anyone left out of lignes has nothing due.
  return (
    <>
      <div className="flex flex-wrap items-center justify-between gap-3">
        <Onglets
          libelle={traduire("Période")}
          valeur={choix}
          onChange={setChoix}
          options={PERIODES.map((id) => ({ id, libelle: libelleRaccourci(id) }))}
        />
        <Bouton icone={Download} onClick={() => exporterCommissions(du, lignes)}>
          {traduire("Exporter")}
        </Bouton>
      </div>
      {premier && du < premier && <AvisHistorique />}
      <BandeauChiffres libelle={traduire("Chiffres des commissions")}>
        <Indicateur
          accent
          libelle={traduire("Prestations")}
          valeur={formaterMontant(sommeMontants(prestations))}
          detail={traduirePluriel(
            arrondiQuantite(sommeChamp(prestations, "nombre")),
            "{n} réalisée",
            "{n} réalisées",
          )}
          icone={Scissors}
        />
        <Indicateur
          libelle={traduire("Produits vendus avec")}
          valeur={formaterMontant(sommeDe(lignes, ({ produits }) => produits.montant))}
          icone={ShoppingBag}
        />
        <Indicateur
          libelle={traduire("Commissions")}
          valeur={formaterMontant(sommeChamp(lignes, "commission"))}
          icone={Percent}
        />
        <Indicateur
          libelle={traduire("Pourboires à remettre")}
          valeur={formaterMontant(
            sommeDe(personnes, ({ personne }) =>
              Math.max(0, pourboiresDus(donnees.mouvementsCaisse, personne._id)),
            ),
          )}
          icone={HandCoins}
        />
      </BandeauChiffres>
      <CadreCarte className="min-w-0 overflow-clip">
        <Tableau
          libelle={traduire("Commissions")}
          colonnes={colonnes}
          lignes={lignes}
          cle={cle}
          vide={<EtatVide icone={UsersRound} titre={traduire("Aucune personne dans l’agenda")} />}
        />
      </CadreCarte>
      <p className="text-petit text-encre-3">
        {traduire(
          "Montants payés par les clients (remises réparties, retours déduits). Les produits d’une vente comptent pour la personne qui y a fait les prestations, si elle est seule.",
        )}
      </p>
      {aRemettre && (
        <FenetreRemettrePourboires personne={aRemettre} onFermer={() => setARemettre(undefined)} />
      )}
    </>
  );
}
