/*
 * Links a device to an establishment, starting from an access token or from the establishment's
 * address. An address needs one more step, a six-digit code that is exchanged for a token; from
 * there both routes are the same. The token loads the establishment and its members, the person
 * picks their name and types their personal code, and the device is linked before moving to
 * sign-in. `EcranLienAcces` holds the token and whatever has been loaded, while the two inner
 * components each handle one step and report upwards or leave the screen.
 */
import {
  Check,
  CircleCheck,
  KeyRound,
  LoaderCircle,
  MapPin,
  ShieldCheck,
  Store,
  WifiOff,
} from "lucide-react";
import { type FormEvent, type ReactNode, useEffect, useState } from "react";
import {
  type EtablissementAcces,
  lireAcces,
  lireAccesAdresse,
  type MembreAcces,
  validerAccesAdresse,
} from "@/core/device/appairage";
import { lirePoste } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { joindre, premierMot } from "@/core/settings/textes";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { Saisie } from "@/ui/forms/Saisie";
import { CadreEntree, TitreVue } from "./CadreEntree";
import { DELAI_REDEMARRAGE } from "./EcranAppairage";
import { EtapeCodePin } from "./EtapeCodePin";
import { ListeProfils } from "./ListeProfils";
import { type Atout, ListeAtouts } from "./PanneauMarque";
import { allerALaConnexion, relierAppareil } from "./relierAppareil";

const ATOUTS_ACCES: readonly Atout[] = [
  { icone: Check, titre: traduire("Votre nom et votre code : rien d’autre à retenir.") },
  { icone: Store, titre: traduire("Cet appareil n’accède qu’à cet établissement.") },
  { icone: WifiOff, titre: traduire("Une fois relié, il continue de fonctionner sans Internet.") },
];

/**
 * Either `jeton` or `adresse` gives the screen something to load. With neither, it stays on the
 * loading sign.
 */
interface ProprietesLienAcces {
  /** Of an access link. */
  jeton?: string;
  /** Of an establishment's address, with the code that may come with it. */
  adresse?: string;
  /**
   * Passed on to the code form, and so of use only along with `adresse`.
   */
  code?: string;
}

/**
 * `jeton` starts from the link but is state, because the address route obtains it later. `blocage`
 * is never cleared: once a load has failed, its message holds the screen until the person leaves.
 */
export function EcranLienAcces({ jeton: jetonLien, adresse, code }: ProprietesLienAcces) {
  const [jeton, setJeton] = useState(jetonLien);
  const [trouve, setTrouve] = useState<EtablissementAcces>();
  const [acces, setAcces] = useState<Awaited<ReturnType<typeof lireAcces>>>();
  const [blocage, setBlocage] = useState("");
  // The answer to the token wins. Until it comes, the one found by address already gives the panel
  // a name to show.
  const etablissement = acces?.etablissement ?? trouve;

  // Finds the establishment's identity alone, so that its name can be shown while the code is
  // typed. The members come with the token.
  useEffect(() => {
    if (adresse)
      lireAccesAdresse(adresse).then(
        (reponse) => setTrouve(reponse.etablissement),
        (echec: Error) => setBlocage(echec.message),
      );
  }, [adresse]);
  // Serves both routes: it runs at the start for a token from a link, or later when `entrer`
  // stores the one obtained with the code.
  useEffect(() => {
    if (jeton) lireAcces(jeton).then(setAcces, (echec: Error) => setBlocage(echec.message));
  }, [jeton]);

  // Rewrites the current history entry to the bare address, so a code that came with it is no
  // longer in the address bar and Back does not return to it. For an address "chez-lea" the path
  // becomes "/chez-lea". It is called from the code form, which is shown only when `adresse` is
  // set.
  const entrer = (recu: string) => {
    setJeton(recu);
    history.replaceState(history.state, "", `/${adresse}`);
  };

  // The order matters: a failure hides everything else, then comes the code form while there is no
  // token, then the choice of member. The loading sign covers the gaps, such as a token whose
  // members have not arrived yet.
  const contenu = (): ReactNode => {
    if (blocage)
      return (
        <div className="flex flex-col items-center gap-6">
          <Encart ton="danger" role="alert" className="w-full">
            {blocage}
          </Encart>
          {/* A wrong link must not stop a till. */}
          {lirePoste() && <Bouton onClick={allerALaConnexion}>{traduire("Revenir à la connexion")}</Bouton>}
        </div>
      );
    if (adresse && !jeton && trouve)
      return <CodeEtablissement adresse={adresse} codeLien={code} onJeton={entrer} />;
    if (jeton && acces) return <Rattachement jeton={jeton} {...acces} />;
    return (
      <LoaderCircle
        role="status"
        aria-label={traduire("Chargement…")}
        className="mx-auto size-7 animate-spin text-encre-3"
      />
    );
  };

  const lieu = joindre(etablissement?.ville, etablissement?.organisation);
  return (
    <CadreEntree
      panneau={
        <>
          <p className="mb-3 text-petit font-semibold tracking-[0.16em] text-laiton uppercase">
            {traduire("Accès du personnel")}
          </p>
          <p className="line-clamp-4 text-4xl leading-tight font-bold tracking-tight wrap-anywhere">
            {etablissement?.nom ?? "…"}
          </p>
          {lieu && (
            <p className="mt-3 flex items-center gap-2 text-encre-2">
              <MapPin className="size-4" />
              {lieu}
            </p>
          )}
          <ListeAtouts atouts={ATOUTS_ACCES} />
        </>
      }
      pied={
        <span className="flex items-center gap-2">
          <ShieldCheck className="size-4" />
          {traduire("Codes vérifiés par le serveur, essais limités")}
        </span>
      }
    >
      {etablissement && (
        <div className="carte mb-8 flex items-center gap-3 p-3 lg:hidden">
          <TuileIcone icone={Store} ton="laiton" className="size-11" />
          <div className="min-w-0">
            <p className="text-xs font-medium text-laiton">{traduire("Accès du personnel")}</p>
            <p className="truncate font-semibold">{etablissement.nom}</p>
            {lieu && <p className="truncate text-xs text-encre-2">{lieu}</p>}
          </div>
        </div>
      )}
      {contenu()}
    </CadreEntree>
  );
}

interface ProprietesCode {
  adresse: string;
  codeLien?: string;
  onJeton: (jeton: string) => void;
}

/**
 * Exactly six digits from start to end: "012345" passes, "12345" and "12 345" do not. The code
 * stays a string so that leading zeros survive.
 */
const CODE_COMPLET = /^\d{6}$/;

function CodeEtablissement({ adresse, codeLien = "", onJeton }: ProprietesCode) {
  // A code from the address is taken whole or not at all. An incomplete one leaves the field empty
  // rather than half filled.
  const [code, setCode] = useState(CODE_COMPLET.test(codeLien) ? codeLien : "");
  const [erreur, setErreur] = useState("");
  const [occupe, setOccupe] = useState(false);
  const complet = CODE_COMPLET.test(code);

  const valider = async () => {
    // Makes the call at mount harmless when no full code came with the address, and ignores a
    // second submit while the first awaits its answer.
    if (!complet || occupe) return;
    setOccupe(true);
    setErreur("");
    try {
      // Hands the token to the parent, which then shows the loading sign in place of this form.
      onJeton((await validerAccesAdresse(adresse, code)).jeton);
    } catch (echec) {
      setErreur((echec as Error).message);
      // The field is emptied after a failure of whatever kind, so the button stays disabled until
      // six digits are typed again.
      setCode("");
    }
    setOccupe(false);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: the code that came with the address is tried once
  useEffect(() => void valider(), []);

  return (
    <form
      onSubmit={(evenement: FormEvent) => {
        // Without this the browser would submit the form itself and reload the page.
        evenement.preventDefault();
        void valider();
      }}
      className="mx-auto flex max-w-96 flex-col"
    >
      <TitreVue icone={KeyRound} titre={traduire("Code de l’établissement")}>
        {traduire("Six chiffres, donnés par votre responsable avec l’adresse.")}
      </TitreVue>
      <Saisie
        value={code}
        onChange={({ target }) => {
          // Non-digits go before the cut. A pasted "12 34-56" gives "123456"; cutting to six
          // characters first would leave "1234".
          setCode(target.value.replace(/\D/g, "").slice(0, 6));
          setErreur("");
        }}
        autoFocus
        inputMode="numeric"
        autoComplete="one-time-code"
        aria-label={traduire("Code de l’établissement")}
        placeholder="000000"
        className="chiffres mt-8 h-16 text-center text-2xl font-semibold tracking-[0.3em]"
      />
      <p role="alert" className="my-3 min-h-5 text-center text-petit text-danger">
        {erreur}
      </p>
      <Bouton type="submit" variante="principal" taille="lg" disabled={!complet} chargement={occupe}>
        {traduire("Continuer")}
      </Bouton>
    </form>
  );
}

interface ProprietesRattachement {
  jeton: string;
  etablissement: EtablissementAcces;
  membres: readonly MembreAcces[];
}

/** From the member's name and code to a device that belongs to the establishment. */
function Rattachement({ jeton, etablissement: { id, nom: etablissement }, membres }: ProprietesRattachement) {
  // Read once and kept, so that linking the device does not change which view is chosen below
  // while the screen is still up.
  const [ancien] = useState(() => lirePoste()?.etablissement);
  const [membre, setMembre] = useState<MembreAcces>();
  const [relie, setRelie] = useState(false);

  // Must come before the test on `membre` alone: the member stays set after the link, and the code
  // pad would otherwise remain.
  if (membre && relie)
    return (
      <div role="status">
        <TitreVue
          icone={CircleCheck}
          ton="succes"
          titre={traduire("Bienvenue, {prenom}", { prenom: premierMot(membre.nom) })}
        >
          {traduire("Cet appareil est relié à {etablissement}. Préparation de la caisse…", { etablissement })}
        </TitreVue>
      </div>
    );
  // Compared by id. The same establishment needs no new link and no code here; another one goes on
  // to the list of members, with a warning about the data that will be removed.
  if (ancien && ancien.id === id)
    return (
      <div className="flex flex-col items-center">
        <TitreVue
          icone={CircleCheck}
          titre={traduire("Cet appareil est déjà relié à {etablissement}", { etablissement })}
        >
          {traduire("Connectez-vous avec votre code, comme d’habitude.")}
        </TitreVue>
        <Bouton variante="principal" taille="lg" onClick={allerALaConnexion} className="mt-8 min-w-60">
          {traduire("Continuer")}
        </Bouton>
      </div>
    );
  if (membre)
    return (
      <EtapeCodePin
        personne={membre}
        consigne={traduire("Votre code pour relier cet appareil")}
        onRetour={() => setMembre(undefined)}
        verifier={async (code) => {
          // A refusal rejects here, so neither the welcome nor the timer starts and the pad gets
          // the message. After a success the welcome stays up for `DELAI_REDEMARRAGE` before the
          // move to sign-in.
          await relierAppareil(jeton, membre.id, code);
          setRelie(true);
          setTimeout(allerALaConnexion, DELAI_REDEMARRAGE);
        }}
      />
    );
  return (
    <>
      <TitreVue titre={traduire("Qui êtes-vous ?")}>
        {traduire("Choisissez votre nom, puis tapez votre code pour relier cet appareil.")}
      </TitreVue>
      {ancien && (
        <Encart ton="alerte" className="mt-6">
          {traduire(
            "Cet appareil est relié à {autre}. En continuant, il passera à {etablissement} et les données de {autre} en seront retirées.",
            { autre: ancien.nom, etablissement },
          )}
        </Encart>
      )}
      <ListeProfils profils={membres} cle={(un) => un.id} onChoisir={setMembre} />
    </>
  );
}
