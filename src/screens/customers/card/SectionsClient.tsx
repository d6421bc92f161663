/*
 * Holds the sections of the client card for loyalty points, bookings and packages, along with the
 * Section frame that they and the monthly statements share. The points section works from totals
 * computed by the parent, whereas bookings and packages subscribe to the local store and render
 * nothing when the client has none. All of them take the client from the account found by the
 * parent.
 */
import type { ReactNode } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { formaterEntier, formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { fuseauEtablissement, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { lienWhatsAppLibre } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { LigneForfaitClient } from "@/dialogs/customers/LigneForfaitClient";
import { ETATS_RDV, historiqueClientRendezVous, vueRendezVous } from "@/domain/bookings/rendezVous";
import type { ClientDeCompte } from "@/domain/customers/comptesClients";
import { type CompteFidelite, messageFidelite } from "@/domain/offers/fidelite";
import { forfaitsClients } from "@/domain/offers/forfaits";
import { BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { Pastille } from "@/ui/blocks/Pastille";

interface ProprietesSection {
  titre: ReactNode;
  actions?: ReactNode;
  children: ReactNode;
}

/**
 * The heading takes the free space to its right, which pushes the actions to the far edge; on a
 * narrow screen they wrap below it.
 */
export const Section = ({ titre, actions, children }: ProprietesSection) => (
  <section>
    <div className="mb-2 flex flex-wrap items-center gap-2">
      <h3 className="mr-auto flex flex-wrap items-center gap-2 text-titre font-semibold">{titre}</h3>
      {actions}
    </div>
    {children}
  </section>
);

interface ProprietesPoints {
  client: ClientDeCompte;
  fidelite: Readonly<CompteFidelite>;
}

export function PointsFideliteClient({ client, fidelite: { solde, achats } }: ProprietesPoints) {
  const { nom: etablissement, fidelite: regles } = useReglagesCourants();
  // A balance below zero is shown as 0 and counts as 0 towards the next reduction. The message to
  // the client is built from the unclamped balance instead.
  const points = Math.max(0, solde);
  const { actif, seuil, valeur } = regles;
  // Counts the full steps reached: 250 points with a threshold of 100 give 2, and the reduction
  // announced below is 2 times valeur. The test on seuil comes first because dividing by 0 would
  // give Infinity or NaN.
  const echelons = actif && seuil > 0 ? Math.floor(points / seuil) : 0;
  const message = messageFidelite({
    etablissement,
    nom: client.nom,
    solde,
    regles,
    montant: formaterMontant,
  });
  // Displayed while no step is reached: with a threshold of 100, 30 points leave 70 to earn.
  const reste = seuil - points;
  return (
    <Section
      titre={
        <>
          {traduire("Points de fidélité")}
          <span className="chiffres text-laiton">{formaterEntier(points)}</span>
          {echelons > 0 && <Pastille ton="succes">{traduire("Réduction disponible")}</Pastille>}
        </>
      }
      actions={
        <BoutonWhatsApp href={lienWhatsAppLibre(client.telephone, message)}>
          {traduire("Envoyer son solde")}
        </BoutonWhatsApp>
      }
    >
      <p className="text-petit text-encre-2">
        {joindre(
          traduirePluriel(achats, "{n} achat avec points", "{n} achats avec points"),
          actif &&
            (echelons > 0
              ? traduire("droit à {montant} de réduction", { montant: montantDansPhrase(echelons * valeur) })
              : traduirePluriel(
                  reste,
                  "encore {n} point pour {montant}",
                  "encore {n} points pour {montant}",
                  {
                    montant: montantDansPhrase(valeur),
                  },
                )),
        )}
      </p>
    </Section>
  );
}

/**
 * Limits the rows, not the counts: a client with 12 bookings sees 5 of them under a title that
 * says 12.
 */
const RDV_MONTRES = 5;

/**
 * The name and phone go to the history along with the id, so the lookup has more than the id to
 * recognise the client's bookings by.
 */
export function RdvClient({ client: { _id: clientId, nom, telephone } }: { client: ClientDeCompte }) {
  const rdvs = historiqueClientRendezVous(useStore(donneesLocales, vueRendezVous), {
    clientId,
    nom,
    telephone,
  });
  if (!rdvs.length) return null;
  // Counted over the whole history, so an absence older than the rows on display still shows in
  // the badge.
  const absences = rdvs.filter(({ statut }) => statut === "absent").length;
  return (
    <Section
      titre={
        <>
          {traduire("{n} rendez-vous", { n: rdvs.length })}
          {absences > 0 && (
            <Pastille ton="danger">{traduirePluriel(absences, "{n} absence", "{n} absences")}</Pastille>
          )}
        </>
      }
    >
      <ul className="divide-y divide-trait text-petit">
        {rdvs.slice(0, RDV_MONTRES).map(({ _id, debut, prestations, statut }) => (
          <li key={_id} className="flex flex-wrap items-baseline gap-x-3 py-2">
            <span className="chiffres">{dateHeureCourte(debut)}</span>
            <span className="min-w-0 flex-1 text-encre-2 wrap-anywhere">
              {prestations.map((prestation) => prestation.nom).join(", ")}
            </span>
            <span className={statut === "absent" ? "text-danger" : "text-encre-3"}>
              {ETATS_RDV[statut].libelle}
            </span>
          </li>
        ))}
      </ul>
    </Section>
  );
}

interface ProprietesForfaits {
  client: ClientDeCompte;
  maintenant: number;
}

/**
 * Takes the time from the parent, which fixes it on mount. A clock read during render would give
 * the calculation a different input every time.
 */
export function ForfaitsClient({ client: { _id, nom }, maintenant }: ProprietesForfaits) {
  // Zustand compares what a selector returns by identity. The calculation therefore has to return
  // the same array for the same data, time and zone, or the component would be told of a change
  // that did not happen.
  const vendus = useStore(donneesLocales, (donnees) =>
    forfaitsClients(donnees, maintenant, fuseauEtablissement()),
  );
  // The filter creates a new array, so reversing it leaves the shared list of packages in its own
  // order. The packages at the end of that list come out first.
  const siens = vendus.filter(({ f }) => f.clientId === _id).reverse();
  if (!siens.length) return null;
  return (
    <Section titre={traduire("Forfaits")}>
      <div className="flex flex-col gap-2">
        {siens.map((forfait) => (
          <LigneForfaitClient key={forfait.vente._id} detail c={forfait} client={nom} />
        ))}
      </div>
    </Section>
  );
}
