/*
 * Draws the top bar of a station screen: station name and hour, a network line that switches
 * between live and offline, the shift content passed as children, and the action buttons. The hour
 * and the sound setting belong to the parent, full-screen state is read from the browser document,
 * and the one piece of local state is whether the purchase request dialog is open. The role and
 * the optional callbacks decide which actions exist. Requesting and starting a shift are each
 * offered twice, in a menu on phones and as buttons on wider screens, with CSS classes hiding one
 * of the two.
 */
import { ClipboardPen, LogOut, Maximize, Minimize, Play, Volume2, VolumeX } from "lucide-react";
import { type ReactNode, useState, useSyncExternalStore } from "react";
import { aDroit } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { useHorsReseau } from "@/replication/attenteReseau";
import { BoutonPrendreService } from "@/screens/service/stations/AccueilService";
import { type ActionMenu, MenuActions } from "@/ui/blocks/ActionsPage";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { PointPulse } from "@/ui/blocks/CadreCarte";
import { EcranDiffere, usePrechargement } from "@/ui/blocks/EcranDiffere";
import { useEcriture } from "@/ui/forms/useEcriture";
import { iconeStation } from "@/ui/theme/NomStation";

/**
 * Subscription half of the full-screen store. It sits at module level so its identity stays the
 * same between renders; an inline function would make React unsubscribe and subscribe again on
 * each render.
 */
const suivrePleinEcran = (prevenir: () => void) => {
  document.addEventListener("fullscreenchange", prevenir);
  return () => document.removeEventListener("fullscreenchange", prevenir);
};
/**
 * Snapshot half of the store. It returns a boolean, which React compares by value, so the header
 * renders again for this store only when full screen is entered or left.
 */
const estPleinEcran = () => document.fullscreenElement !== null;

/**
 * Asks the document at the moment of the click instead of relying on the last rendered value. Both
 * browser calls return a promise that rejects when the change is refused; the empty catch keeps
 * that from surfacing as an unhandled rejection. The button stays right after a refusal because
 * its icon follows the fullscreenchange event, not the click.
 */
const basculerPleinEcran = () =>
  (estPleinEcran() ? document.exitFullscreen() : document.documentElement.requestFullscreen()).catch(
    () => {},
  );

/**
 * The dynamic import keeps the dialog out of the code loaded with this screen. The same function
 * goes to both the preload list and EcranDiffere, so the two refer to one loader.
 */
const fenetreDemande = () =>
  import("@/dialogs/purchasing/FenetreDemandeGerant").then((m) => m.FenetreDemandeGerant);
/**
 * Kept outside the component so that the hook receives the same array on each render.
 */
const PRECHARGES = [fenetreDemande];

interface ProprietesEntete {
  station: string;
  /**
   * Instant shown as the hour. The header runs no timer, so the display moves only when the parent
   * passes a new value.
   */
  maintenant: number;
  sonActif: boolean;
  /**
   * Only reports the click. The icon, label and pressed state change once the parent passes the
   * new sonActif.
   */
  onSon: () => void;
  /** Missing for those who are on duty, or who take their shift on the page itself. */
  onPrendre?: () => Promise<void>;
  /** For those who are on duty. */
  onCloturer?: () => void;
  /** The shift under way. */
  children: ReactNode;
}

/** Name of the station, the hour, and whether new tickets reach it. */
export function EnteteStation({
  station,
  maintenant,
  sonActif,
  onSon,
  onPrendre,
  onCloturer,
  children,
}: ProprietesEntete) {
  const { ajoutes, nom } = useStationsCourantes();
  const role = useRole();
  const coupe = useHorsReseau();
  // Leaving full screen with the Escape key also fires the event, so the icon follows changes made
  // outside the button. No server snapshot is given, so the component has to render in a browser.
  const pleinEcran = useSyncExternalStore(suivrePleinEcran, estPleinEcran);
  // The dialog is mounted only while this is true; its onFermer sets it back to false, which
  // unmounts it.
  const [demande, setDemande] = useState(false);
  const { ecrire } = useEcriture();
  const Symbole = iconeStation(station, ajoutes);
  usePrechargement(PRECHARGES);
  // Either a falsy value, when the role lacks the right, or the click handler itself. The menu
  // entry and the wide button both test this one value, so they appear or disappear together.
  const demander = aDroit(role, "achats.demander") && (() => setDemande(true));
  const gestes: ActionMenu[] = [];
  if (demander) gestes.push({ libelle: traduire("Demande d’achat"), icone: ClipboardPen, agir: demander });
  if (onPrendre)
    gestes.push({
      libelle: traduire("Prendre mon service"),
      icone: Play,
      // The write goes through ecrire, and void drops the returned promise because the menu action
      // has no use for it.
      agir: () => void ecrire(onPrendre),
    });
  // Closing the shift is added to the phone menu alone; the header has no matching button for
  // wider screens.
  if (onCloturer) gestes.push({ libelle: traduire("Clôturer mon service"), icone: LogOut, agir: onCloturer });
  return (
    <header className="flex flex-wrap items-center gap-x-3 gap-y-2 max-sm:gap-y-1">
      <span className="grid size-11 shrink-0 place-items-center rounded-xl bg-laiton/10 text-laiton max-sm:hidden">
        <Symbole className="size-6" />
      </span>
      <div className="min-w-0 flex-1 max-lg:min-w-48 max-sm:min-w-40">
        <h1 className="flex items-baseline gap-2.5 titre-page">
          <span className="min-w-0 truncate">{nom(station)}</span>
          <span className="chiffres shrink-0">{formaterHeure(maintenant)}</span>
        </h1>
        <p className="flex items-center gap-2 text-petit leading-4.5 text-encre-3">
          {coupe ? (
            <>
              <span aria-hidden="true" className="size-2 shrink-0 rounded-full bg-alerte" />
              <b className="font-semibold text-alerte">{traduire("Hors ligne")}</b>
              <span className="max-md:hidden">
                {traduire("Les opérations sont enregistrées et seront envoyées au retour du réseau.")}
              </span>
            </>
          ) : (
            <>
              <PointPulse />
              {traduire("En direct")}
              <span className="max-xl:hidden">
                {"· "}
                {traduire("Bons de préparation, mis à jour en temps réel")}
              </span>
            </>
          )}
        </p>
      </div>
      {children}
      <div className="order-2 flex flex-wrap items-center gap-2">
        <BoutonIcone
          variante="secondaire"
          icone={sonActif ? Volume2 : VolumeX}
          libelle={sonActif ? traduire("Son activé") : traduire("Son coupé")}
          aria-pressed={sonActif}
          onClick={onSon}
          className="size-11"
        />
        <BoutonIcone
          variante="secondaire"
          icone={pleinEcran ? Minimize : Maximize}
          libelle={pleinEcran ? traduire("Quitter le plein écran") : traduire("Plein écran")}
          onClick={basculerPleinEcran}
          className="size-11 max-sm:hidden"
        />
        {/* On a phone the tickets need the room. */}
        <MenuActions actions={gestes} className="sm:hidden" />
        {demander && (
          <Bouton icone={ClipboardPen} onClick={demander} className="max-sm:hidden">
            <span className="xl:hidden">{traduire("Demande")}</span>
            <span className="max-xl:hidden">{traduire("Demande d’achat")}</span>
          </Bouton>
        )}
        {onPrendre && <BoutonPrendreService onPrendre={onPrendre} className="max-sm:hidden" />}
      </div>
      {demande && (
        <EcranDiffere charger={fenetreDemande} avec={{ station, onFermer: () => setDemande(false) }} />
      )}
    </header>
  );
}
