/*
 * Draws the start and the running state of a preparer's shift. The welcome card greets the person,
 * tells what waits and who is on duty, and starts the shift through a button that also stands on
 * its own. The band shows a shift in progress from a BilanQuart worked out by the caller, and
 * merely asks for the end through a callback. Apart from the busy state of the button, nothing is
 * kept here: times, counts and names come in as props, and the station's name and icon from
 * useStationsCourantes.
 */
import { LogOut, Play } from "lucide-react";
import type { ComponentProps } from "react";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { Role } from "@/core/data/documents/catalogue";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { formatDuree } from "@/core/settings/fuseaux";
import { arrondiQuantite } from "@/core/settings/nombres";
import { IndicateursProduction } from "@/dialogs/till/IndicateursProduction";
import { ALERTE_SERVICE_HEURES } from "@/domain/service/bonsEnCours";
import type { BilanQuart } from "@/domain/service/quarts";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte, PointPulse } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { Pastille } from "@/ui/blocks/Pastille";
import { useEcriture } from "@/ui/forms/useEcriture";
import { iconeStation } from "@/ui/theme/NomStation";

/**
 * French contracts the article ("du bar" but "de la cuisine"), so the two built-in stations have
 * whole sentences and ignore `nom`. Another station falls through to the neutral "du poste": with
 * the name "Grill" it reads "les bons du poste Grill".
 */
function invitation(station: string, nom: string): string {
  if (station === "bar")
    return traduire(
      "Prenez votre service pour recevoir les bons du bar. Ce que vous préparez est compté jusqu’à la clôture.",
    );
  if (station === "cuisine")
    return traduire(
      "Prenez votre service pour recevoir les bons de la cuisine. Ce que vous préparez est compté jusqu’à la clôture.",
    );
  return traduire(
    "Prenez votre service pour recevoir les bons du poste {poste}. Ce que vous préparez est compté jusqu’à la clôture.",
    { poste: nom },
  );
}

/**
 * Callers choose the looks alone; icon, busy state and click belong to the button.
 */
interface ProprietesBouton extends Pick<ComponentProps<typeof Bouton>, "variante" | "taille" | "className"> {
  onPrendre: () => Promise<void>;
}

export function BoutonPrendreService({ onPrendre, ...reste }: ProprietesBouton) {
  // `onPrendre` is taken out of the props so that it doesn't reach Bouton with the rest; it runs
  // through `ecrire`, whose `occupe` drives the loading state.
  const { occupe, ecrire } = useEcriture();
  return (
    <Bouton {...reste} icone={Play} chargement={occupe} onClick={() => ecrire(onPrendre)}>
      {traduire("Prendre mon service")}
    </Bouton>
  );
}

interface ProprietesAccueil {
  /**
   * The station's id, as compared in `invitation`, not the name shown.
   */
  station: string;
  prenom: string;
  /** Tickets to be made. */
  enAttente: number;
  /** Names of the others on duty. */
  collegues: readonly string[];
  /** The shift just ended. */
  dernier?: BilanQuart;
  onPrendre: () => Promise<void>;
}

/** What a preparer sees before taking the station. */
export function AccueilService(proprietes: ProprietesAccueil) {
  const { station, prenom, enAttente, collegues, dernier, onPrendre } = proprietes;
  const { ajoutes, nom } = useStationsCourantes();
  // Capitalised because JSX takes a lowercase tag for an HTML element. `ajoutes` is passed along
  // since the stations a house adds have their icons there.
  const Symbole = iconeStation(station, ajoutes);
  // The plural is chosen from the raw number of articles, while the text shows the rounded one.
  // Zero waiting tickets has its own sentence, and an empty list of colleagues leaves no line
  // behind.
  return (
    <CadreCarte className="flex flex-col items-center gap-3 px-5 py-8 text-center">
      {dernier && (
        <Encart ton="succes" role="status" className="mb-2 text-left">
          {traduire("Service clôturé à {heure} : {articles}, {montant}.", {
            heure: formaterHeure(dernier.jusqua),
            articles: traduirePluriel(dernier.articles, "{n} article préparé", "{n} articles préparés", {
              n: arrondiQuantite(dernier.articles),
            }),
            montant: montantDansPhrase(dernier.montant),
          })}
        </Encart>
      )}
      <span className="grid size-16 place-items-center rounded-2xl bg-laiton/10 text-laiton">
        <Symbole className="size-8" />
      </span>
      <h2 className="text-2xl font-bold">{traduire("Bonjour {prenom}", { prenom })}</h2>
      <p className="max-w-110 text-titre leading-6 text-balance text-encre-2">
        {invitation(station, nom(station))}
      </p>
      <BoutonPrendreService
        variante="principal"
        taille="lg"
        onPrendre={onPrendre}
        className="mt-2 h-16 w-full max-w-90 text-lg"
      />
      <p className="text-sm text-encre-2">
        {enAttente > 0
          ? traduirePluriel(enAttente, "{n} bon attend", "{n} bons attendent")
          : traduire("Aucun bon en attente")}
      </p>
      {collegues.length > 0 && (
        <p className="text-sm text-encre-2">
          {traduire("En service : {noms}", { noms: collegues.join(", ") })}
        </p>
      )}
    </CadreCarte>
  );
}

interface ProprietesBandeau {
  /**
   * Carries its own duration: the band has no clock and moves on when the caller renders it with a
   * newer one.
   */
  bilan: BilanQuart;
  nom: string;
  role: Role;
  collegues: readonly string[];
  /**
   * Asks for the end without ending anything: EcranStation answers by opening the closing window.
   */
  onCloturer: () => void;
}

/** The shift under way, with what it produced so far; it shares the row of the station's name where there is room. */
export function BandeauMonService({ bilan, nom, role, collegues, onCloturer }: ProprietesBandeau) {
  const { quart, dureeMinutes } = bilan;
  const depuis = traduire("Depuis {heure} · {duree}", {
    heure: formaterHeure(quart.creeLe),
    duree: formatDuree(dureeMinutes),
  });
  // `contents` gives the section no box, so its children become items of the surrounding layout
  // and their `order-*` classes count among the header's own elements; a real box here would trap
  // them. On a phone the identity, the button and the figures are hidden, but the warning stays.
  // It appears once the minutes reach the limit in hours times 60: a limit of 10 would mean from
  // minute 600.
  return (
    <section aria-label={traduire("Mon service")} className="contents">
      <div className="order-2 flex min-w-0 items-center gap-3 max-lg:order-3 max-lg:flex-1 max-lg:basis-1/2 max-sm:hidden">
        <AvatarRole nom={nom} role={role} />
        <div className="min-w-0">
          <p className="flex flex-wrap items-center gap-x-2 text-sm font-semibold">
            {traduire("Mon service")}
            <Pastille ton="succes">
              <PointPulse />
              {traduire("En service")}
            </Pastille>
          </p>
          <p className="chiffres text-xs leading-4.5 text-encre-3">
            {depuis}
            {collegues.length > 0 &&
              ` · ${traduire("Aussi en service : {noms}", { noms: collegues.join(", ") })}`}
          </p>
        </div>
      </div>
      <Bouton
        icone={LogOut}
        onClick={onCloturer}
        aria-label={traduire("Clôturer mon service")}
        className="order-2 max-lg:order-3 max-sm:hidden"
      >
        <span className="xl:hidden">{traduire("Clôturer")}</span>
        <span className="max-xl:hidden">{traduire("Clôturer mon service")}</span>
      </Bouton>
      {/* On a phone, the window that ends the shift has them: tickets need the room. */}
      <IndicateursProduction
        bilan={bilan}
        compact
        className="order-4 w-full max-lg:grid-cols-5 max-sm:hidden"
      />
      {dureeMinutes >= ALERTE_SERVICE_HEURES * 60 && (
        <Encart ton="alerte" className="order-5 w-full">
          {traduire(
            "Ce service est ouvert depuis plus de {n} heures : clôturez-le s’il est terminé, puis reprenez-en un.",
            { n: ALERTE_SERVICE_HEURES },
          )}
        </Encart>
      )}
    </section>
  );
}
