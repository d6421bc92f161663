/*
 * Root of the interface: chooses between the access link, pairing, failure, loading and the routed
 * application, and runs the effects that live as long as the page. The choice comes from the
 * address, from what the device has stored and from the state that `demarrerDonnees` reports
 * through `setEtat`. Data is started only on a paired or demonstration device whose address is not
 * an access link. Several changes, such as a new link or a device changed in another tab, are
 * handled by reloading the page rather than by updating state.
 */
import { LoaderCircle, TriangleAlert } from "lucide-react";
import { type ReactNode, useEffect, useState } from "react";
import { HashRouter } from "react-router";
import { useStore } from "zustand";
import { EcranAppairage } from "@/app/signin/EcranAppairage";
import { useUtilisateur } from "@/core/access/session";
import { donneesLocales } from "@/core/data/donneesLocales";
import { estModeDemo, lirePoste, posteChangeAilleurs } from "@/core/device/poste";
import { peutRedemarrer } from "@/core/device/redemarrage";
import { actualiserSession } from "@/core/device/sessionUtilisateur";
import { figerTravail } from "@/core/device/travail";
import { verrouillageInactivite } from "@/core/device/verrouillageInactivite";
import { traduire } from "@/core/i18n/traduire";
import { BarreAvancement } from "@/ui/blocks/BarreAvancement";
import { Bouton } from "@/ui/blocks/Bouton";
import { EcranDiffere, Garde } from "@/ui/blocks/EcranDiffere";
import { LogoMarque } from "@/ui/blocks/LogoMarque";
import { ZoneNotifications } from "@/ui/blocks/ZoneNotifications";
import { demarrerDonnees, type EtatDemarrage } from "./demarrerDonnees";
import { TableRoutes } from "./TableRoutes";

const MINUTES_INACTIVITE = 5;

/** Staff access link in the fragment: `#/acces/<token>`. */
const MOTIF_LIEN_ACCES = /^#\/acces\/([\w-]{20,40})/;
/** Access address of an establishment, the whole path: `/bar-central`. */
const MOTIF_ADRESSE_ACCES = /^\/([a-z0-9]+(?:-[a-z0-9]+)*)\/?$/;

const redemarrer = async () => (await peutRedemarrer()) && location.reload();

function EcranCentre({ children }: { children: ReactNode }) {
  return <main className="flex min-h-dvh flex-col items-center justify-center gap-6 p-5">{children}</main>;
}

/**
 * `part` is a fraction of 1. Zero still draws an empty bar; only undefined leaves it out.
 */
function EcranChargement({ etape, part }: { etape: string; part?: number }) {
  return (
    <EcranCentre>
      <LogoMarque taille="lg" />
      <p role="status" className="flex items-center gap-2 text-encre-2">
        <LoaderCircle size={18} aria-hidden className="animate-spin" />
        {etape}
      </p>
      {part !== undefined && (
        <BarreAvancement libelle={etape} fait={part} total={1} className="w-full max-w-sm" />
      )}
    </EcranCentre>
  );
}

function EcranEchec({ message }: { message: string }) {
  return (
    <EcranCentre>
      <LogoMarque taille="lg" />
      <div
        role="alert"
        className="flex max-w-md gap-3 rounded-xl border border-danger/40 bg-danger/10 p-4 text-left"
      >
        <TriangleAlert size={20} aria-hidden className="shrink-0 text-danger" />
        <div className="flex flex-col items-start gap-3">
          <div>
            <h1 className="font-semibold text-titre">{traduire("Démarrage impossible")}</h1>
            <p className="mt-1 text-encre-2">{message}</p>
          </div>
          <Bouton onClick={redemarrer}>{traduire("Réessayer")}</Bouton>
        </div>
      </div>
    </EcranCentre>
  );
}

/** Opened once on a device, which asks the server anyway. */
const lienAcces = () => import("@/app/signin/EcranLienAcces").then((m) => m.EcranLienAcces);

/**
 * The notifications sit beside `Ecran`, so they stay mounted whichever screen it returns.
 */
export const Application = () => (
  <>
    <Ecran />
    <ZoneNotifications />
  </>
);

function Ecran() {
  const jeton = MOTIF_LIEN_ACCES.exec(location.hash)?.[1];
  // "/bar-central/" gives "bar-central", while "/" gives undefined because the pattern needs at
  // least one character.
  const adresse = MOTIF_ADRESSE_ACCES.exec(location.pathname)?.[1];
  const actif = !jeton && !adresse && (lirePoste() !== null || estModeDemo());
  const pret = useStore(donneesLocales, (donnees) => donnees.pret);
  // True as soon as one account is stored, which can come before `pret`.
  const equipeLue = useStore(donneesLocales, ({ utilisateurs }) => utilisateurs.length > 0);
  const utilisateur = useUtilisateur();
  const [{ etape, part, echec, revocation }, setEtat] = useState<EtatDemarrage>({});

  useEffect(() => {
    // The function returned by `demarrerDonnees` becomes the cleanup of the effect, called when
    // `actif` changes or the component goes away.
    if (actif) return demarrerDonnees(setEtat);
  }, [actif]);

  useEffect(
    () =>
      donneesLocales.subscribe(({ utilisateurs }, avant) => {
        // Compared by reference: changes to other collections leave the session alone.
        if (utilisateurs !== avant.utilisateurs) actualiserSession(utilisateurs);
      }),
    [],
  );

  // The effect depends on the id and not on the object, so a refreshed document of the same person
  // doesn't restart the inactivity watch.
  const connecteId = utilisateur?._id;
  useEffect(() => {
    if (connecteId) return verrouillageInactivite(MINUTES_INACTIVITE);
  }, [connecteId]);

  useEffect(() => {
    const surAdresse = () => {
      // The token is read during render, and a change of fragment alone doesn't load the page
      // again. The reload makes a link opened in a running tab start on the access screen.
      if (MOTIF_LIEN_ACCES.test(location.hash)) location.reload();
    };
    const surStockage = (evenement: StorageEvent) => {
      // Storage events come from other tabs and concern many keys; only a change of the device's
      // own binding goes further.
      if (!posteChangeAilleurs(evenement)) return;
      // Work is frozen before the reload, which takes effect only after this handler has returned.
      figerTravail();
      location.reload();
    };
    window.addEventListener("hashchange", surAdresse);
    window.addEventListener("storage", surStockage);
    return () => {
      window.removeEventListener("hashchange", surAdresse);
      window.removeEventListener("storage", surStockage);
    };
  }, []);

  // The order of these returns is the priority: a link wins over whatever the device already is,
  // and a revocation over the normal screens even while `actif` is still true.
  if (jeton) return <EcranDiffere charger={lienAcces} avec={{ jeton }} />;
  if (adresse) {
    // `get` gives null for a missing parameter, turned into undefined to suit an optional prop.
    const code = new URLSearchParams(location.search).get("code") ?? undefined;
    return <EcranDiffere charger={lienAcces} avec={{ adresse, code }} />;
  }
  if (revocation) return <EcranAppairage {...revocation} />;
  if (!actif) return <EcranAppairage />;
  if (echec) return <EcranEchec message={echec} />;
  // Whoever types their code before the rest is read sees no screen with half of it.
  if (!pret && (utilisateur || !equipeLue))
    return <EcranChargement etape={etape ?? traduire("Chargement des données…")} part={part} />;
  // Reached when everything is read, or earlier if accounts are there and nobody is signed in.
  // Routes live in the fragment, which leaves the path free for the address of an establishment.
  return (
    <Garde onReessayer={redemarrer}>
      <HashRouter>
        <TableRoutes />
      </HashRouter>
    </Garde>
  );
}
