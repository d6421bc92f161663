/*
 * Picks one of three views for the signed-in person: a running till, the result of a closing, or
 * the opening form with a possible reminder. The first that applies wins, in that order. The
 * resultat state links them: it holds a session id, set when a till is closed or a past result is
 * asked for, and cleared to return to the opening form. The rest is derived from the lists on each
 * render, so the view follows the data.
 */
import { History } from "lucide-react";
import { useState } from "react";
import { useSearchParams } from "react-router";
import { fermeCaisseAutrui } from "@/core/access/droits";
import { nomUtilisateur } from "@/core/access/roles";
import { useUtilisateur } from "@/core/access/session";
import type { Fermeture } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import { indexer, indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { soldesDeclares } from "@/domain/payments/canaux";
import { bilanSession, fermetureDe, sessionOuverte, sessionsOuvertes } from "@/domain/till/bilanSession";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { autresSessionsOuvertes } from "./cloturerCaisse";
import { comptesSession } from "./comptesSession";
import { OuvertureCaisse } from "./OuvertureCaisse";
import { ResultatCloture } from "./ResultatCloture";
import { SessionCaisse } from "./SessionCaisse";

/**
 * Eighteen hours, or 64,800,000 ms: a till closed at 20:00 is still recalled until 14:00 the next
 * day.
 */
const DUREE_RAPPEL_MS = 18 * 3_600_000;

/** The closing of this cashier's last till. */
function derniereFermeture(donnees: Collections, caissierId: IdPersonne): Fermeture | undefined {
  // Sessions that have no closing yet give an empty array, which flatMap drops.
  const fermetures = (indexer(donnees.sessions, "caissierId").get(caissierId) ?? []).flatMap(
    ({ _id }) => fermetureDe(donnees, _id) ?? [],
  );
  // Newest first, compared as text on creeLe. The sort works on the new array from flatMap, not on
  // the store's, and a cashier without a closing gets undefined.
  return fermetures.sort((a, b) => (a.creeLe < b.creeLe ? 1 : -1))[0];
}

/** The signed-in person's till: opened, followed, closed, and what it gave; or the one that a day waits for. */
export function EcranCaisse() {
  const utilisateur = useUtilisateur();
  const donnees = useListes();
  const [resultat, setResultat] = useState<string>();
  const demandee = useSearchParams()[0].get("session");
  const instant = useMaintenant(60_000);
  // This return must stay below the hooks, which React needs to run in the same order on each
  // render.
  if (!utilisateur) return null;

  const nom = (id: string) => nomUtilisateur(donnees, id);
  const close = indexerParId(donnees.sessions).get(resultat ?? "");
  const fermeture = close && fermetureDe(donnees, close._id);
  // A session named in the address comes first, but only for a role that may close another's till
  // and while it is open. The person's own session is held back once a chosen closing exists;
  // otherwise a newly opened till would hide the result being read.
  const ouverte =
    (fermeCaisseAutrui(utilisateur.role) && sessionsOuvertes(donnees).find(({ _id }) => _id === demandee)) ||
    (!fermeture && sessionOuverte(donnees, utilisateur._id));
  // The key gives each session a fresh component, so that what was typed for one till doesn't
  // carry over to another.
  if (ouverte)
    return <SessionCaisse key={ouverte._id} session={ouverte} onCloturee={() => setResultat(ouverte._id)} />;

  if (close && fermeture)
    return (
      <ResultatCloture
        bilan={bilanSession(donnees, close)}
        comptees={fermeture.especesComptees}
        fin={fermeture.creeLe}
        caissier={nom(close.caissierId)}
        nom={nom}
        note={fermeture.note}
        soldes={comptesSession(donnees, close, soldesDeclares(fermeture)).lignes}
        autresOuvertes={autresSessionsOuvertes(donnees, close).map(({ caissierId }) => nom(caissierId))}
        onNouvelle={() => setResultat(undefined)}
      />
    );

  const derniere = derniereFermeture(donnees, utilisateur._id);
  // The age test is strict: at exactly eighteen hours the reminder is gone.
  const recente = derniere && instant - Date.parse(derniere.creeLe) < DUREE_RAPPEL_MS ? derniere : undefined;
  return (
    <div className="mx-auto flex w-full max-w-lg flex-col gap-3 p-4 sm:p-5">
      <OuvertureCaisse />
      {recente && (
        <CadreCarte className="flex flex-wrap items-center gap-3 px-4 py-3">
          <History className="size-4.5 text-encre-3" />
          <p className="min-w-0 flex-1">
            {traduire("Dernière caisse clôturée à {heure}", { heure: formaterHeure(recente.creeLe) })}
          </p>
          <Bouton onClick={() => setResultat(recente.sessionId)}>{traduire("Voir le résultat")}</Bouton>
        </CadreCarte>
      )}
    </div>
  );
}
