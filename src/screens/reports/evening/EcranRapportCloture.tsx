/*
 * Shows the closing report of one business day, or of a month for roles allowed to see it. The
 * view, the day and the month live in the state of the screen; they give a first and a last day,
 * from which `useRapport` builds one report out of the local lists. The figures, the cards, the
 * sales by article, the printed ticket and the CSV file are all drawn from that report. Sending by
 * e-mail or WhatsApp is different: it passes the store and the day, not the report on screen.
 */
import {
  Download,
  HandCoins,
  Mail,
  MessageCircle,
  NotebookPen,
  Printer,
  Smartphone,
  Wallet,
} from "lucide-react";
import { useMemo, useState } from "react";
import { useSearchParams } from "react-router";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { Jour } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sommeChamp, sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { messageErreur, notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import {
  debutJourneeCommerciale,
  finJourneeCommerciale,
  formaterHeure,
  heureLocale,
  jourCommercial,
  jourLocal,
  premierJourGarde,
} from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { dateCourte, formaterJour, nomMois } from "@/core/settings/fuseaux";
import { finDeMois, jourAdresse, moisDe } from "@/core/settings/jours";
import { espacesInsecables } from "@/core/settings/montants";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import {
  envoyerRapportSoiree,
  partageRapportClotureWhatsApp,
  rapportsEmailActifs,
} from "@/devices/output/envoyerRapportCloture";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketRapportCloture } from "@/devices/tickets/ticketRapportCloture";
import { AvisCaissesAnterieures } from "@/dialogs/till/AvisCaissesAnterieures";
import { LienEtapeCloture } from "@/dialogs/till/EtapeCloture";
import { valeursAvaries } from "@/domain/reports/lignesRapport";
import {
  type RapportCloture,
  rapportClotureJour,
  titreRapportCloture,
} from "@/domain/reports/rapportCloture";
import { stockCourant } from "@/domain/stock/niveaux";
import { type ActionMenu, ActionsPage } from "@/ui/blocks/ActionsPage";
import { AvisHistorique, AvisJourneePartie } from "@/ui/blocks/AvisHistorique";
import { EntetePage } from "@/ui/blocks/Entetes";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { Onglets } from "@/ui/blocks/Onglets";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { CarteRapport } from "./CarteRapport";
import { exporterRapport } from "./exporterRapport";
import { sectionEncaissements, sectionMobile, sectionsRapport } from "./sectionsRapport";
import { VentesParArticle } from "./VentesParArticle";

type Vue = "soiree" | "mois";

/** All tills of a business day together, or of a month: what was sold, what came in, and what deserves a look. */
export function EcranRapportCloture() {
  // The address only sets the starting view and day. Later choices stay in state and are not
  // written back to it.
  const [adresse] = useSearchParams();
  const role = useRole();
  const reglages = useReglagesCourants();
  const maintenant = useMaintenant(60_000);
  // Derived again at each render, so the limits of the date pickers follow when the business day
  // turns over, while the chosen day and month stay as they were.
  const aujourdhui = jourCommercial(maintenant);
  const premier = premierJourGarde(maintenant);
  const [vue, setVue] = useState<Vue>(adresse.get("vue") === "mois" ? "mois" : "soiree");
  // Falls back to today when the address gives no usable day.
  const [jour, setJour] = useState(() => jourAdresse(adresse, aujourdhui) ?? aujourdhui);
  const courant = moisDe(aujourdhui);
  // Starts on the month of the chosen day. After that the two are independent: changing the day
  // doesn't move the month, and each view finds its own choice again.
  const [mois, setMois] = useState(moisDe(jour));
  // Either right is enough.
  const moisPermis = aDroit(role, "rapports.voir") || aDroit(role, "comptabilite.voir");
  // The address can ask for the month without the right to it. Everything that depends on the
  // period must therefore test `mensuel` and not `vue`, so that such a user gets the day view.
  const mensuel = vue === "mois" && moisPermis;
  // A month runs from its first day to `finDeMois`; for a day, both ends are the same. These are
  // year-month-day texts, which is why `<` can put them in order further down.
  const du: Jour = mensuel ? `${mois}-01` : jour;
  const au = mensuel ? finDeMois(mois) : jour;
  const rapport = useRapport(du, au, premier);
  // Stays undefined for a role that may not see costs, and that absence travels on to the cards,
  // the ticket and the file.
  const valeurs = useValeursAvaries(rapport, voitCouts(role));

  const titre = mensuel
    ? traduire("Rapport du mois · {periode}", { periode: nomMois(mois) })
    : titreRapportCloture(jour);
  // `valeurs &&` keeps "not allowed to know" apart from "nothing lost": undefined is passed on as
  // it is, while an empty list is summed.
  const imprimer = (imprime: RapportCloture) =>
    imprimerTicket(
      titre,
      ticketRapportCloture(imprime, reglages, {
        titre,
        mensuel,
        valeurPertes: valeurs && sommeDe(valeurs, Number),
      }),
    );

  // When the period starts before `premier`, a notice warns that the history is incomplete, even
  // if a report can still be built from the rest. `key={du}` mounts the cards anew for another
  // period, so lists unfolded for one day are folded again for the next. `Actions` receives no day
  // in the month view, which removes the ways to send.
  return (
    <div className="mx-auto flex max-w-7xl flex-col gap-4 p-4 sm:p-5">
      <EntetePage
        titre={mensuel ? traduire("Rapport du mois") : traduire("Rapport de clôture")}
        aide={
          mensuel
            ? traduire("Toutes les caisses de {periode}", { periode: nomMois(mois) })
            : traduire("Toutes les caisses du {date}, de {debut} h au lendemain {fin} h", {
                date: formaterJour(jour, { weekday: "long", day: "numeric", month: "long" }),
                debut: heureLocale(debutJourneeCommerciale(jour)),
                fin: heureLocale(finJourneeCommerciale(jour)),
              })
        }
        actions={
          <>
            {moisPermis && (
              <Onglets
                libelle={traduire("Période")}
                valeur={vue}
                onChange={setVue}
                options={[
                  { id: "soiree", libelle: traduire("Jour") },
                  { id: "mois", libelle: traduire("Mois") },
                ]}
              />
            )}
            {rapport && (
              <Actions
                jour={mensuel ? undefined : jour}
                onExporter={() => exporterRapport(mensuel ? mois : jour, rapport, valeurs)}
                onImprimer={() => imprimer(rapport)}
              />
            )}
          </>
        }
      />
      <div className="flex flex-wrap items-center gap-3">
        {mensuel ? (
          <ChoixDate pas="mois" valeur={mois} actuelle={courant} max={courant} onChange={setMois} />
        ) : (
          <ChoixDate
            pas="jour"
            valeur={jour}
            actuelle={aujourdhui}
            min={premier}
            max={aujourdhui}
            onChange={setJour}
          />
        )}
      </div>
      {premier && du < premier && (mensuel ? <AvisHistorique /> : <AvisJourneePartie />)}
      {rapport && <AvisCaissesAnterieures du={du} au={au} />}
      {rapport && (
        <>
          <Chiffres rapport={rapport} />
          <Sections key={du} du={du} rapport={rapport} valeurs={valeurs} mensuel={mensuel} />
        </>
      )}
    </div>
  );
}

/** Of the days that this device still has; undefined when it has none of them. */
function useRapport(du: Jour, au: Jour, premier = du): RapportCloture | undefined {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  // The start is moved up to the first day kept. If `premier` is the 10th, a period from the 1st
  // to the 30th counts from the 10th. Without `premier`, the default makes it equal to `du` and
  // nothing moves.
  const debut = debutJourneeCommerciale(du < premier ? premier : du).toISOString();
  const fin = finJourneeCommerciale(au).toISOString();
  // A period that ends before the first day kept has its start moved past its end, so `debut <
  // fin` fails and there is no report. ISO texts in UTC sort in time order, and being plain
  // strings they keep the memo valid between renders, where new Date objects would not.
  return useMemo(
    () => (debut < fin ? rapportClotureJour(donnees, debut, fin, reglages) : undefined),
    [donnees, debut, fin, reglages],
  );
}

/**
 * One value per loss, matched by position with `rapport.avaries`: the export reads them by index,
 * so neither list may be sorted or filtered alone. Undefined means no report, or a role that may
 * not see costs.
 */
function useValeursAvaries(
  rapport: RapportCloture | undefined,
  couts: boolean,
): readonly number[] | undefined {
  const donnees = useListes();
  return useMemo(
    () => (couts && rapport ? valeursAvaries(rapport.avaries, stockCourant(donnees)) : undefined),
    [couts, rapport, donnees],
  );
}

interface ProprietesActions {
  /** A month isn't sent: it is printed, or kept as a file. */
  jour: Jour | undefined;
  onExporter: () => void;
  onImprimer: () => void;
}

/**
 * Exporting and printing are offered for any period; e-mail and WhatsApp need a single day.
 */
function Actions({ jour, onExporter, onImprimer }: ProprietesActions) {
  const [envoi, setEnvoi] = useState(false);
  const envoyer = async (envoye: Jour) => {
    // Makes the e-mail entry inactive while a report is on its way, so that it isn't sent twice.
    setEnvoi(true);
    try {
      // The store is read at the moment of sending, not at the last render. The result is the
      // number of recipients, shown in the notification.
      const n = await envoyerRapportSoiree(donneesLocales.getState(), envoye, auteurCourant());
      notifier(traduire("Rapport envoyé par e-mail"), {
        detail: traduirePluriel(n, "{n} destinataire", "{n} destinataires"),
      });
    } catch (erreur) {
      notifier(traduire("Rapport non envoyé"), { ton: "erreur", detail: messageErreur(erreur) });
    }
    // Reached after a failure as well, since the `catch` doesn't throw again: the entry can then
    // be used for another try.
    setEnvoi(false);
  };
  const actions: ActionMenu[] = [
    { libelle: traduire("Exporter"), icone: Download, agir: onExporter },
    { libelle: traduire("Imprimer"), icone: Printer, agir: onImprimer },
  ];
  if (jour !== undefined) {
    // The entry is absent, not merely inactive, when e-mail reports are off.
    if (rapportsEmailActifs())
      actions.push({
        libelle: traduire("E-mail"),
        icone: Mail,
        inactif: envoi,
        agir: () => envoyer(jour),
      });
    actions.push({
      libelle: traduire("WhatsApp"),
      icone: MessageCircle,
      // "noopener" leaves the new tab without a reference to this window.
      agir: () =>
        window.open(partageRapportClotureWhatsApp(donneesLocales.getState(), jour), "_blank", "noopener"),
    });
  }
  return <ActionsPage actions={actions} />;
}

function Chiffres({ rapport }: { rapport: RapportCloture }) {
  const { chiffres, ventes, encaissements, mobile, impayes, totaux } = rapport;
  // The sign is turned so that a shortage is positive: a difference of -500 gives 500 and the red
  // text "Il manque". A surplus of 200 gives -200, and the usual detail stays without mention of
  // it.
  const manque = -chiffres.especes.ecartCaisses;
  return (
    <BandeauChiffres libelle={traduire("Chiffres de la période")}>
      <Indicateur
        accent
        libelle={traduire("Ventes")}
        valeur={formaterMontant(ventes.net)}
        detail={joindre(
          traduirePluriel(ventes.tickets, "{n} vente réglée", "{n} ventes réglées"),
          ventes.rendu > 0 &&
            traduire("{montant} de retours déduits", { montant: montantDansPhrase(ventes.rendu) }),
        )}
        icone={HandCoins}
      />
      <Indicateur
        libelle={traduire("Encaissé")}
        valeur={formaterMontant(sommeChamp(encaissements, "attendu"))}
        detail={
          manque > 0 ? (
            <span className="text-danger">
              {traduire("Il manque {montant} en caisse", { montant: montantDansPhrase(manque) })}
            </span>
          ) : (
            traduire("Ventes et ardoises réglées")
          )
        }
        icone={Wallet}
      />
      <Indicateur
        libelle={traduire("Mobile Money")}
        valeur={formaterMontant(sommeChamp(mobile, "montant"))}
        detail={traduirePluriel(mobile.length, "{n} paiement", "{n} paiements")}
        icone={Smartphone}
      />
      <Indicateur
        libelle={traduire("Impayés (ardoises)")}
        valeur={formaterMontant(totaux.impayes)}
        detail={traduirePluriel(impayes.length, "{n} ardoise", "{n} ardoises")}
        icone={NotebookPen}
      />
    </BandeauChiffres>
  );
}

interface ProprietesSections {
  du: Jour;
  rapport: RapportCloture;
  valeurs: readonly number[] | undefined;
  mensuel: boolean;
}

function Sections({ du, rapport, valeurs, mensuel }: ProprietesSections) {
  // Built again only when the report or the costs change; unfolding a card keeps its state in that
  // card and doesn't come through here.
  const sections = useMemo(() => sectionsRapport(rapport, valeurs), [rapport, valeurs]);
  // Over a month the time alone wouldn't tell the day, so the date comes first. `jourLocal` is
  // used here and not `jourCommercial`, so the date written is that of the instant itself.
  const moment = (instant: string) =>
    mensuel
      ? `${espacesInsecables(dateCourte(jourLocal(instant)))} ${formaterHeure(instant)}`
      : formaterHeure(instant);
  // Takings and mobile payments always come first, outside `sections`. The others use their title
  // as key, so two sections of one report can't share a title. The link to the closing step needs
  // one day, hence its absence from a month.
  return (
    <>
      <div className="grid items-start gap-4 *:min-w-0 lg:grid-cols-2">
        <CarteRapport
          {...sectionEncaissements(rapport, mensuel)}
          actions={!mensuel && <LienEtapeCloture jour={du} />}
          moment={moment}
        />
        <CarteRapport {...sectionMobile(rapport, mensuel)} moment={moment} />
        {sections.map((section) => (
          <CarteRapport key={section.titre} {...section} moment={moment} />
        ))}
      </div>
      <VentesParArticle
        articles={rapport.articles}
        ventes={rapport.ventes.vendu}
        diluants={rapport.totaux.diluants}
      />
    </>
  );
}
