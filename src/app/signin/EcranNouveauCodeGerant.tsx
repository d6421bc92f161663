/*
 * Takes a person from a short code to one of `LONGUEUR_PIN` digits, typed twice on the same pad.
 * The first entry is checked locally by `choisir`; the second is compared and sent to the server
 * by `enregistrer`, which opens a management session with the old code before asking for the
 * change. A failure that may be due to the network opens a way on with the old code and makes the
 * next try check whether the change already went through.
 */
import { ShieldCheck } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { apiGestion, ouvrirSessionGestion } from "@/core/device/apiGestion";
import { ErreurApi, sansTarder } from "@/core/device/appelServeur";
import { LONGUEUR_PIN, pinTrivial } from "@/core/device/codePin";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { entendreServeur } from "@/replication/entendreServeur";
import { Bouton } from "@/ui/blocks/Bouton";
import { EtapeCode } from "./EtapeCodePin";
import { useFermetureSeule } from "./Pointage";

const DELAI_ABANDON_MS = 60_000;

interface ProprietesNouveauCode {
  utilisateur: Utilisateur;
  /** The code just verified. */
  ancien: string;
  onFait: (nouveau: string) => void;
  onPlusTard: () => void;
  onRetour: () => void;
}

/** An owner or a manager whose code is still short chooses a longer one before they go on. */
export function EcranNouveauCodeGerant({
  utilisateur,
  ancien,
  onFait,
  onPlusTard,
  onRetour,
}: ProprietesNouveauCode) {
  const [nouveau, setNouveau] = useState("");
  // Undefined means the first entry is under way; an empty string means the second has begun with
  // nothing typed. Testing it for truth would confuse the two.
  const [confirmation, setConfirmation] = useState<string>();
  const [erreur, setErreur] = useState("");
  // Once set it stays set. It shows the button that keeps the old code, and makes `enregistrer`
  // try the new one first.
  const [horsLigne, setHorsLigne] = useState(false);
  const [occupe, setOccupe] = useState(false);
  // A ref, because `enregistrer` reads it after several awaits, when its own closure would still
  // hold the state of an older render.
  const quitte = useRef(false);
  useEffect(
    () => () => {
      quitte.current = true;
    },
    [],
  );

  // The old code has been typed: whoever comes by must not choose the new one.
  useFermetureSeule(onRetour, DELAI_ABANDON_MS, [nouveau, confirmation, occupe].join());

  const confirmer = confirmation !== undefined;
  const saisir = (valeur: string) => {
    (confirmer ? setConfirmation : setNouveau)(valeur.slice(0, LONGUEUR_PIN));
    setErreur("");
  };

  // A code that is too short stays on the pad to be completed; a trivial one is cleared, since it
  // has to be replaced.
  const choisir = () => {
    if (nouveau.length !== LONGUEUR_PIN) setErreur(traduire("Le code doit contenir 6 chiffres."));
    else if (pinTrivial(nouveau)) {
      setNouveau("");
      setErreur(traduire("Code trop simple (suite ou chiffres répétés) : choisissez-en un autre."));
    } else setConfirmation("");
  };

  const enregistrer = async () => {
    if (occupe) return;
    // Only the second entry is emptied. The first is kept, so the person retypes one code, not
    // two.
    if (confirmation !== nouveau) {
      setConfirmation("");
      setErreur(traduire("Les deux codes ne sont pas identiques."));
      return;
    }
    setOccupe(true);
    setErreur("");
    try {
      const ouvrir = (code: string) => sansTarder(ouvrirSessionGestion(utilisateur._id, code));
      // The server may have heard an earlier try that got no answer: it then knows the new code alone.
      const dejaFait =
        horsLigne &&
        (await ouvrir(nouveau).then(
          () => true,
          () => false,
        ));
      // If the new code opened a session, the change is already done and the old code would be
      // refused. Otherwise the old code must open the session before the change is requested.
      if (!dejaFait) {
        await ouvrir(ancien);
        await sansTarder(apiGestion.changerMonCode(utilisateur._id, nouveau));
      }
    } catch (echec) {
      setErreur((echec as Error).message);
      // An `ErreurApi` that rules out the change having been made leaves `horsLigne` alone. Any
      // other failure leaves the outcome unknown.
      if (!(echec instanceof ErreurApi) || echec.peutEtreFait) setHorsLigne(true);
      setOccupe(false);
      return;
    }
    // This device takes the new code at once, the others with their next replication.
    await sansTarder(entendreServeur()).catch(() => {});
    notifier(traduire("Nouveau code enregistré"), {
      detail: traduire("Il remplace l’ancien sur tous les postes dès leur prochaine synchronisation."),
    });
    // Whoever went back while the server answered is not signed in over the next person.
    if (!quitte.current) onFait(nouveau);
  };

  // Going back from the second entry drops it and shows the first one again, still filled in. From
  // the first entry it leaves the screen.
  const retour = confirmer
    ? {
        libelle: traduire("Retour"),
        onClick: () => {
          setConfirmation(undefined);
          setErreur("");
        },
      }
    : { onClick: onRetour };
  return (
    <EtapeCode
      key={String(confirmer)}
      personne={utilisateur}
      titre={
        <span className="flex items-center justify-center gap-2">
          <ShieldCheck aria-hidden="true" className="size-6 text-laiton" />
          {confirmer ? traduire("Retapez le nouveau code") : traduire("Choisissez un code à 6 chiffres")}
        </span>
      }
      consigne={traduire(
        "Le code du propriétaire et des gérants passe à 6 chiffres : il protège la gestion de l’établissement.",
      )}
      retour={retour}
      pave={{
        valeur: confirmation ?? nouveau,
        onChange: saisir,
        onValider: confirmer ? enregistrer : choisir,
        longueur: LONGUEUR_PIN,
      }}
      occupe={occupe}
      erreur={erreur}
    >
      {horsLigne && (
        <Bouton variante="fantome" onClick={onPlusTard} className="text-laiton underline underline-offset-4">
          {traduire("Continuer avec l’ancien code (sans réseau)")}
        </Bouton>
      )}
    </EtapeCode>
  );
}
