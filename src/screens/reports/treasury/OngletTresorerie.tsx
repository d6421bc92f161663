/*
 * Assembles the treasury tab from balances, the day's movements and outstanding debts. One inner
 * component reads the shared lists, the settings, the role and the clock, runs them through the
 * domain calculations and spreads the results over the cards. What is shown then depends on two
 * switches: the role, which opens supplier debts and account details, and `perdue`, which removes
 * the two cards about the chosen day.
 */
import { Banknote, Landmark, Smartphone } from "lucide-react";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal, premierJourGarde } from "@/core/settings/dates";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { argentDuJour, creancesCourantes, tiroirsOuverts } from "@/domain/reports/tresorerie";
import { especesHorsTiroirs } from "@/domain/till/especesHorsTiroirs";
import { soldesComptes } from "@/domain/till/soldes";
import { AttentePasse } from "@/ui/blocks/AttentePasse";
import { AvisHistorique } from "@/ui/blocks/AvisHistorique";
import { Encart } from "@/ui/blocks/Encart";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { CarteSolde, DetailSoldeCompte, EspecesHorsTiroirs } from "./CarteSolde";
import { ArdoisesClients, DettesFournisseurs } from "./CartesDettes";
import { EncaissementsParMoyen, SortiesEspeces } from "./CartesJournee";

/** Where the money is: balances and debts as they stand now, takings and cash exits of the chosen day. */
export const OngletTresorerie = (proprietes: ProprietesOnglet) => (
  <AttentePasse>
    <Tresorerie {...proprietes} />
  </AttentePasse>
);

/**
 * Separate from the exported component so that the hooks reading the data run below AttentePasse,
 * not beside it.
 */
function Tresorerie({ jour, debut, fin, perdue }: ProprietesOnglet) {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  // Guards the supplier debts and the detail under both accounts. The balances themselves and the
  // clients' debts do not depend on it.
  const couts = voitCouts(useRole());
  // One reading of the clock feeds both the current day and the first kept day, so the two cannot
  // disagree around midnight.
  const maintenant = useMaintenant(60_000);
  const aujourdhui = jourLocal(maintenant);
  const premier = premierJourGarde(maintenant);
  // Both accounts come from one call and share the same first kept day, which may be empty, as the
  // test before the history notice shows.
  const { momo, banque } = soldesComptes(donnees, reglages, premier);
  const tiroirs = tiroirsOuverts(donnees);
  // Follows the day received in the props and not `aujourdhui`. It is computed even when `perdue`
  // is set; only its display is dropped.
  const argent = argentDuJour(donnees, { jour, debut, fin }, reglages.tresorerie);
  // One account without a starting balance is enough to show the advice. The history notice asks
  // for a first kept day as well, so an account without a start does not bring it up alone.
  const sansDepart = !momo.depart || !banque.depart;
  return (
    <>
      <section aria-label={traduire("Trésorerie")} className="grid items-start gap-3 md:grid-cols-3">
        <CarteSolde
          libelle={traduire("Mobile Money")}
          icone={Smartphone}
          solde={momo.solde}
          detail={traduire("Solde calculé du compte")}
        >
          {couts && <DetailSoldeCompte compte={momo} />}
        </CarteSolde>
        <CarteSolde
          libelle={traduire("Banque")}
          icone={Landmark}
          solde={banque.solde}
          detail={traduire("Cartes, virements, chèques, espèces déposées")}
        >
          {couts && <DetailSoldeCompte compte={banque} />}
        </CarteSolde>
        <CarteSolde
          libelle={traduire("Espèces dans les tiroirs")}
          icone={Banknote}
          solde={tiroirs.especes}
          detail={traduirePluriel(tiroirs.nombre, "{n} caisse ouverte", "{n} caisses ouvertes")}
        >
          <EspecesHorsTiroirs solde={especesHorsTiroirs(donnees).solde} />
        </CarteSolde>
      </section>
      {sansDepart && (
        <Encart>
          {traduire(
            "Pour des soldes exacts, indiquez le solde de départ du compte Mobile Money et de la banque dans Gestion › Établissement › Trésorerie.",
          )}
        </Encart>
      )}
      {sansDepart && premier && <AvisHistorique />}
      {!perdue && <EncaissementsParMoyen {...argent} />}
      <div className="grid items-start gap-4 lg:grid-cols-2">
        <ArdoisesClients creances={creancesCourantes(donnees, aujourdhui, reglages.fuseau)} />
        {couts && <DettesFournisseurs comptes={comptesFournisseurs(donnees, aujourdhui)} />}
      </div>
      {!perdue && <SortiesEspeces {...argent} />}
    </>
  );
}
