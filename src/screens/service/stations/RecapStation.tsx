/*
 * Shows what one station sold in one business day and how its share of the bills was settled, with
 * a button to print the same figures. The day becomes a start and an end instant, recapStation
 * reduces the local lists to one recap object for that window, and that object feeds the
 * indicators, the cards and the ticket. The only state kept here is a day picked by hand; the rest
 * is derived while rendering. The small components further down lay out cards and rows and add up
 * nothing themselves.
 */
import {
  Banknote,
  ChartNoAxesColumn,
  CupSoda,
  Hourglass,
  NotebookPen,
  Printer,
  Smartphone,
} from "lucide-react";
import { type ReactNode, useMemo, useState } from "react";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { Jour } from "@/core/data/documents/formes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import {
  debutJourneeCommerciale,
  finJourneeCommerciale,
  formaterHeure,
  jourCommercial,
  premierJourGarde,
} from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { compterArticles } from "@/core/settings/nombres";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { nomAvecMesure } from "@/domain/catalogue/articleCompte";
import { type CanalMobile, LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { quantiteArticles } from "@/domain/service/envoisCaisse";
import { libellePaiement, type RecapJourStation, recapStation } from "@/domain/service/recapStation";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { classes, type Icone } from "@/ui/theme/classes";
import { imprimerRecapStation } from "./imprimerRecapStation";

/**
 * Takes the day from its caller and reads no clock, so past days and the current one go through
 * the same calculation. The payment methods come from the treasury settings, which is why a change
 * of settings also refreshes the recap.
 */
function useRecap(station: string, jour: Jour): RecapJourStation {
  const { tresorerie } = useReglagesCourants();
  const donnees = useListes();
  // The screen also renders for reasons that leave the figures alone, such as a clock tick. The
  // memo spares those renders the whole calculation, provided each value read inside stays in the
  // dependency list; one left out would freeze the recap on old data.
  return useMemo(() => {
    const debut = debutJourneeCommerciale(jour).toISOString();
    const fin = finJourneeCommerciale(jour).toISOString();
    return recapStation(donnees, station, { debut, fin }, moyensPaiement(tresorerie));
  }, [donnees, station, jour, tresorerie]);
}

/** What a station sold in a day, and how its share of the bills was paid. */
export function RecapStation({ station }: { station: string }) {
  const nomStation = useStationsCourantes().nom(station);
  // The current day is worked out from this clock, so a screen left open follows the change of
  // business day without being reloaded.
  const maintenant = useMaintenant(60_000);
  const courant = jourCommercial(maintenant);
  // Undefined means "follow the current day". Picking the current day stores undefined and not its
  // value: set back to today on a Monday, the screen shows Tuesday once the business day turns,
  // while a stored Monday would stay there.
  const [choisi, setChoisi] = useState<Jour>();
  const jour = choisi ?? courant;
  const recap = useRecap(station, jour);

  const { articles, total, regle, attente, reduit, mobile, ardoises } = recap;
  // Rows flagged diluant are listed as included in the price, so they are left out of the count: a
  // row of 2 bottles with a diluant row of 2 counts 2 articles, not 4.
  const nombre = quantiteArticles(articles.filter(({ diluant }) => !diluant));
  // Adds up the settled entries except those put on a slate, which are money still owed and have
  // their own indicator. Entries of 5000 and 3000 with 2000 under "ardoise" give 8000; an empty
  // map gives 0.
  const encaisse = [...regle].reduce(
    (somme, [cle, montant]) => (cle === "ardoise" ? somme : somme + montant),
    0,
  );
  // Printing reuses the recap already on screen and is disabled when the day has no article rows.
  // In the card of payment methods, the row for discounts belongs to the same array as the
  // payments, so it shows only when at least one entry is settled.
  return (
    <div className="flex flex-col gap-3">
      <div className="flex flex-wrap items-center justify-between gap-2">
        <ChoixDate
          pas="jour"
          valeur={jour}
          actuelle={courant}
          min={premierJourGarde(maintenant)}
          max={courant}
          onChange={(autre) => setChoisi(autre === courant ? undefined : autre)}
        />
        <Bouton
          icone={Printer}
          disabled={!articles.length}
          onClick={() => imprimerRecapStation(recap, station, nomStation, jour)}
        >
          {traduire("Imprimer le récap")}
        </Bouton>
      </div>
      <BandeauChiffres libelle={traduire("Chiffres du jour")}>
        <Indicateur
          accent
          icone={ChartNoAxesColumn}
          libelle={traduire("Ventes du poste")}
          valeur={formaterMontant(total)}
          detail={compterArticles(nombre)}
        />
        <Indicateur
          icone={Banknote}
          libelle={traduire("Réglé à la caisse")}
          valeur={formaterMontant(encaisse)}
          detail={traduire("Espèces, Mobile Money, carte…")}
        />
        <Indicateur
          icone={NotebookPen}
          libelle={traduire("Impayés (ardoises)")}
          valeur={formaterMontant(regle.get("ardoise") ?? 0)}
          detail={traduirePluriel(ardoises.length, "{n} ardoise", "{n} ardoises")}
        />
        <Indicateur
          icone={Hourglass}
          libelle={traduire("En attente")}
          valeur={formaterMontant(attente)}
          detail={traduire("Additions encore ouvertes")}
        />
      </BandeauChiffres>
      <div className="grid items-start gap-3 lg:grid-cols-2">
        <Carte
          icone={ChartNoAxesColumn}
          titre={traduire("Ventes du jour")}
          sousTitre={traduire("Article par article")}
          vide={traduire("Aucune vente ce jour")}
        >
          {articles.map(({ total: montant, diluant, ...article }) => (
            <Rangee
              key={article.cle}
              valeur={diluant ? traduire("compris") : formaterMontant(montant)}
              muet={diluant}
            >
              <span className="chiffres w-9 shrink-0 font-semibold">{texteDecimal(article.qte)}</span>
              {diluant && <CupSoda className="mt-0.5 size-4 text-encre-3" />}
              <span className="min-w-0 wrap-anywhere">{nomAvecMesure(article)}</span>
            </Rangee>
          ))}
        </Carte>
        <div className="flex flex-col gap-3">
          <Carte
            icone={Banknote}
            titre={traduire("Réglé par")}
            sousTitre={traduire("Part des articles du poste dans chaque addition")}
            vide={traduire("Rien de réglé pour l’instant")}
          >
            {regle.size > 0 && [
              ...[...regle].map(([cle, montant]) => (
                <Rangee key={cle} valeur={formaterMontant(montant)}>
                  <span className={classes(cle === "ardoise" && "text-alerte")}>{libellePaiement(cle)}</span>
                </Rangee>
              )),
              reduit > 0 && (
                <Rangee key="reduit" valeur={formaterMontant(reduit)} muet>
                  {traduire("Remises et offerts")}
                </Rangee>
              ),
            ]}
          </Carte>
          <Carte
            icone={Smartphone}
            titre={traduire("MTN MoMo et Orange Money")}
            sousTitre={traduire("Paiements des tables servies par le poste")}
            vide={traduire("Aucun paiement Mobile Money")}
          >
            {mobile.map((paiement) => (
              <PaiementMobile key={paiement.id} paiement={paiement} />
            ))}
          </Carte>
          {ardoises.length > 0 && (
            <Carte icone={NotebookPen} titre={traduire("Impayés (ardoises)")}>
              {ardoises.map(({ id, creeLe, table, client, part }) => (
                <Rangee key={id} valeur={formaterMontant(part)}>
                  <Heure instant={creeLe} />
                  <span className="min-w-0 wrap-anywhere">
                    {table} · {client}
                  </span>
                </Rangee>
              ))}
            </Carte>
          )}
        </div>
      </div>
    </div>
  );
}

interface ProprietesCarte {
  icone: Icone;
  /**
   * Doubles as the accessible name of the group, so it has to make sense when read alone.
   */
  titre: string;
  sousTitre?: string;
  /** In place of rows that there are none of. */
  vide?: string;
  /**
   * Rows for a list, or false or an empty array when there are none.
   */
  children: ReactNode;
}

/**
 * Chooses between the list and the fallback text from its children alone, so callers pass their
 * mapped rows without testing for emptiness first.
 */
function Carte({ icone, titre, sousTitre, vide, children }: ProprietesCarte) {
  // An empty array is truthy, hence the separate test on its length. This works because a caller
  // passes one expression, which arrives as the array itself; a second expression beside it would
  // make children an array of two, and an empty list would then count as filled.
  const remplie = Array.isArray(children) ? children.length > 0 : Boolean(children);
  return (
    <CadreCarte role="group" aria-label={titre}>
      <EnteteCarte icone={icone} titre={titre} sousTitre={sousTitre} />
      {remplie ? (
        <ul className="px-4 py-1 text-sm">{children}</ul>
      ) : (
        <p className="px-4 py-5 text-center text-petit text-encre-3">{vide}</p>
      )}
    </CadreCarte>
  );
}

interface ProprietesRangee {
  /**
   * Already formatted, since a row can show a word such as "compris" in place of an amount.
   */
  valeur: string;
  /**
   * Greys the row and drops the bold, for lines that do not add to the total.
   */
  muet?: boolean;
  children: ReactNode;
}

/**
 * Renders a list item, so it belongs inside the list that Carte opens. The separator is drawn
 * above each row but the first.
 */
const Rangee = ({ valeur, muet = false, children }: ProprietesRangee) => (
  <li className={classes("flex gap-3 border-trait py-2.5 not-first:border-t", muet && "text-encre-3")}>
    <div className="flex min-w-0 flex-1 gap-2.5">{children}</div>
    <span className={classes("chiffres shrink-0", !muet && "font-semibold")}>{valeur}</span>
  </li>
);

/**
 * The raw instant stays in the dateTime attribute for machines, while the reader sees the
 * formatted hour.
 */
const Heure = ({ instant }: { instant: string }) => (
  <time dateTime={instant} className="chiffres shrink-0 text-encre-3">
    {formaterHeure(instant)}
  </time>
);

/**
 * Keyed by the channel type, so a new channel does not compile until it has a colour. The class
 * names are written out whole because Tailwind finds them by scanning the source text.
 */
const POINTS: Readonly<Record<CanalMobile, string>> = {
  mtn: "bg-[#ffcc00]",
  orange: "bg-[#ff7900]",
  momo: "bg-encre-3",
};

/**
 * The row's amount is the station's part of the payment, which can be smaller than what the guest
 * sent.
 */
function PaiementMobile({ paiement }: { paiement: RecapJourStation["mobile"][number] }) {
  const { creeLe, table, canal, part, montant, reference } = paiement;
  // The full payment is mentioned only when it differs from the part: 2000 out of a payment of
  // 5000 adds the 5000 to the detail, while 5000 out of 5000 adds nothing.
  const detail = joindre(
    LIBELLES_CANAUX[canal],
    reference,
    part !== montant && traduire("paiement de {montant}", { montant: montantDansPhrase(montant) }),
  );
  // The coloured dot is hidden from screen readers because the detail line already names the
  // channel.
  return (
    <Rangee valeur={formaterMontant(part)}>
      <Heure instant={creeLe} />
      <span aria-hidden="true" className={classes("mt-1.5 size-2.5 shrink-0 rounded-full", POINTS[canal])} />
      <span className="min-w-0 wrap-anywhere">
        {table}
        <span className="block text-xs leading-4.5 text-encre-3">{detail}</span>
      </span>
    </Rangee>
  );
}
