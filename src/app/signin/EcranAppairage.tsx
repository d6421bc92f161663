/*
 * Lets a device join an establishment with a pairing code, or try a demonstration instead.
 * EcranAppairage holds which of three views is shown: the choice of a trade, the confirmation or
 * the form. The form formats the code as it is typed, exchanges it for a configuration, saves
 * that, and only then reports the names upwards, which brings up the confirmation. A timer then
 * restarts the page.
 */
import {
  ArrowLeft,
  CircleCheck,
  LoaderCircle,
  MonitorSmartphone,
  ShieldCheck,
  Sparkles,
  WifiOff,
} from "lucide-react";
import { type ChangeEvent, type FormEvent, useState } from "react";
import { appairerPoste } from "@/core/device/appairage";
import { adresseApi, definirModeDemo, enregistrerPoste } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { citer, joindre } from "@/core/settings/textes";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Refus } from "@/ui/blocks/Refus";
import { Champ } from "@/ui/forms/Champ";
import { Saisie } from "@/ui/forms/Saisie";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { CadreEntree, TitreVue } from "./CadreEntree";
import { ListeSecteursDemo } from "./ListeSecteursDemo";
import { type Atout, ListeAtouts } from "./PanneauMarque";
import { demoDemandee, rechargerSansParametres } from "./parametresDemarrage";

/** Time to read that it worked, in ms. */
export const DELAI_REDEMARRAGE = 1_200;

const ATOUTS_APPAIRAGE: readonly Atout[] = [
  {
    icone: WifiOff,
    titre: traduire("Fonctionne sans Internet"),
    texte: traduire("Le service continue pendant les coupures, tout se synchronise au retour du réseau."),
  },
  {
    icone: MonitorSmartphone,
    titre: traduire("Tous vos postes reliés"),
    texte: traduire("Caisse, tablettes des serveurs, écrans du bar et de la cuisine."),
  },
  {
    icone: ShieldCheck,
    titre: traduire("Accès protégés"),
    texte: traduire("Chaque poste a son propre accès, révocable à tout moment."),
  },
];

/**
 * Counts the letters and digits, without the dash.
 */
const LONGUEUR_CODE = 8;

/** Whatever is typed or pasted, as `XXXX-XXXX`. */
export function formaterCodeAppairage(saisie: string): string {
  // Capitals come first, as the filter would drop small letters. The cut comes last, so separators
  // don't use up places: "ab12 cd34 ef" becomes "AB12-CD34".
  const signes = saisie
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, "")
    .slice(0, LONGUEUR_CODE);
  // The dash appears with the fifth sign only. Erasing the C of "AB12-C" leaves "AB12-", which
  // becomes "AB12"; a dash added at four signs would come straight back and block the erasing.
  return signes.length > 4 ? `${signes.slice(0, 4)}-${signes.slice(4)}` : signes;
}

interface ProprietesAppairage {
  /** Why the device lost its access. */
  motif?: string;
  /**
   * Only shown together with motif; without a motif it has no effect.
   */
  donneesEffacees?: boolean;
}

/**
 * The choice of a trade is tested before the confirmation, and the form is what remains. The
 * message about lost access stays above all three.
 */
export function EcranAppairage({ motif, donneesEffacees }: ProprietesAppairage) {
  const [choixSecteur, setChoixSecteur] = useState(demoDemandee);
  // Empty until a pairing succeeds. Nothing here clears it again: the restart of the page ends
  // that view.
  const [associe, setAssocie] = useState<Association>();
  return (
    <CadreEntree
      panneau={
        <>
          <p className="max-w-100 text-4xl leading-tight font-bold tracking-tight text-balance">
            {traduire("Votre service, sans interruption.")}
          </p>
          <ListeAtouts atouts={ATOUTS_APPAIRAGE} />
        </>
      }
      pied={traduire("La caisse des commerces, restaurants et services")}
      large={choixSecteur}
    >
      {motif && (
        <Encart ton="danger" role="alert" className="mb-8">
          <strong className="font-semibold">{motif}</strong>
          {donneesEffacees &&
            ` ${traduire("Les données de l'établissement ont été effacées de cet appareil.")}`}
        </Encart>
      )}
      {choixSecteur ? (
        <ChoixSecteur onRetour={() => setChoixSecteur(false)} />
      ) : associe ? (
        <PosteAssocie {...associe} />
      ) : (
        <FormulaireAppairage onAssocie={setAssocie} onDemo={() => setChoixSecteur(true)} />
      )}
      <p className="mt-10 text-center text-xs wrap-anywhere text-encre-3">
        {traduire("Serveur : {url}", { url: adresseApi() })}
      </p>
    </CadreEntree>
  );
}

/**
 * Going back mounts a new form, so a code typed before is lost and the one in the address, if
 * there is one, is read again.
 */
const ChoixSecteur = ({ onRetour }: { onRetour: () => void }) => (
  <>
    <Bouton variante="fantome" icone={ArrowLeft} onClick={onRetour} className="mx-auto mb-2 flex">
      {traduire("Associer ce poste")}
    </Bouton>
    <TitreVue titre={traduire("Quel métier essayer ?")}>
      {traduire(
        "Chaque secteur ouvre un établissement de démonstration tout prêt : équipe, articles, stock et opérations en cours. Les données restent sur cet appareil.",
      )}
    </TitreVue>
    <ListeSecteursDemo className="mt-6 md:grid-cols-2" />
  </>
);

interface Association {
  poste: string;
  etablissement: string;
}

/**
 * Stands in for the form between the saved pairing and the restart. The status role lets a screen
 * reader announce the change.
 */
const PosteAssocie = ({ poste, etablissement }: Association) => (
  <div role="status" className="text-center">
    <TitreVue icone={CircleCheck} ton="succes" titre={traduire("Poste associé")}>
      {joindre(citer(poste), etablissement)}
    </TitreVue>
    <p className="mt-6 flex items-center justify-center gap-2 text-petit text-encre-2">
      <LoaderCircle className="size-4 animate-spin" />
      {traduire("Préparation du poste…")}
    </p>
  </div>
);

interface ProprietesFormulaire {
  /**
   * Called once the device is saved, not when the code is sent.
   */
  onAssocie: (association: Association) => void;
  onDemo: () => void;
}

function FormulaireAppairage({ onAssocie, onDemo }: ProprietesFormulaire) {
  // A code in the address fills the field at the start. It goes through the same formatting as
  // typing, and the function form of useState reads the address on the first render only.
  const [code, setCode] = useState(() =>
    formaterCodeAppairage(new URLSearchParams(location.search).get("code") ?? ""),
  );
  const { occupe, erreur, setErreur, confirmer } = useConfirmation();
  // A full code has nine characters, eight signs and the dash. Seven signs give "ABCD-EFG", eight
  // characters, which is not enough.
  const complet = code.length > LONGUEUR_CODE;

  // The new place of the cursor is the length of the formatted text before it. Typing C after
  // "AB12" gives "AB12C" with the cursor at 5; formatted, that is "AB12-C", so the cursor goes to
  // 6, behind the C.
  const saisir = ({ target }: ChangeEvent<HTMLInputElement>) => {
    // A correction in the middle of the code keeps its place.
    const avant = formaterCodeAppairage(target.value.slice(0, target.selectionStart ?? undefined)).length;
    // Written into the field directly, after the cursor has been read, since assigning a value can
    // move it. React then finds the same text in place and leaves the field alone, which keeps the
    // cursor set below.
    target.value = formaterCodeAppairage(target.value);
    target.setSelectionRange(avant, avant);
    setCode(target.value);
    // The refusal was about the previous code, so it goes at the first change.
    setErreur("");
  };

  const associer = (evenement: FormEvent) => {
    // Without this the browser would submit the form itself and load the page again.
    evenement.preventDefault();
    if (!complet) return;
    void confirmer(async () => {
      // Each step waits for the one before. If the exchange or the saving fails, the lines below
      // don't run: the demonstration mode stays as it was and the form stays on screen.
      const configuration = await appairerPoste(code);
      await enregistrerPoste(configuration);
      definirModeDemo(false);
      // Replaces this form with the confirmation. The timer below isn't tied to the component, so
      // it still fires after the form is gone.
      onAssocie({ poste: configuration.poste.nom, etablissement: configuration.etablissement.nom });
      setTimeout(rechargerSansParametres, DELAI_REDEMARRAGE);
    });
  };

  // While a pairing runs, the demonstration button is disabled as well, so the view can't be
  // switched in the middle of it.
  return (
    <div className="mx-auto max-w-96">
      <TitreVue icone={MonitorSmartphone} titre={traduire("Associer ce poste")}>
        {traduire(
          "Saisissez le code d'appairage fourni pour cet appareil par le propriétaire ou le gérant de l'établissement.",
        )}
      </TitreVue>
      <form onSubmit={associer} className="mt-8 flex flex-col gap-4">
        <Champ libelle={traduire("Code d'appairage")}>
          <Saisie
            value={code}
            onChange={saisir}
            autoFocus
            autoComplete="off"
            autoCapitalize="characters"
            spellCheck={false}
            placeholder="XXXX-XXXX"
            className="h-16 text-center font-mono text-2xl font-semibold tracking-[0.14em]"
          />
        </Champ>
        <Refus>{erreur}</Refus>
        <Bouton type="submit" variante="principal" taille="lg" disabled={!complet} chargement={occupe}>
          {traduire("Associer ce poste")}
        </Bouton>
      </form>
      <p className="my-5 flex items-center gap-3 text-xs text-encre-3 before:h-px before:flex-1 before:bg-trait after:h-px after:flex-1 after:bg-trait">
        {traduire("ou")}
      </p>
      <Bouton
        icone={Sparkles}
        disabled={occupe}
        onClick={onDemo}
        className="h-auto min-h-11 w-full py-2 whitespace-normal"
      >
        {traduire("Découvrir en mode démonstration")}
      </Bouton>
      <p className="mt-3 text-center text-xs text-encre-3">
        {traduire("Données fictives, enregistrées sur cet appareil uniquement.")}
      </p>
    </div>
  );
}
