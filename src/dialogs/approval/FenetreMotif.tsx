import { ArrowLeft, ShieldCheck } from "lucide-react";
import { type KeyboardEvent, type ReactNode, type RefObject, useRef, useState } from "react";
import { useStore } from "zustand";
import type { Accord } from "@/core/access/droits";
import { useDemandeAccord } from "@/core/access/session";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { type TexteStocke, traduire, traduireStocke } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { FilEtapes } from "@/ui/blocks/Etapes";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { arreterSur, GardeSaisie } from "@/ui/forms/CadreFormulaire";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useEchec } from "@/ui/forms/useEcriture";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import type { Icone } from "@/ui/theme/classes";
import { motifAStocker, motifsProposes } from "./motifs";
import { type Enjeu, SaisieCodeGerant } from "./SaisieCodeGerant";

/** What the form of such a window holds besides its own fields. */
export interface SaisieMotivee {
  motif?: string;
}

export interface ProprietesMotif extends Enjeu {
  icone: Icone;
  /** A destructive action. */
  danger?: boolean;
  /** What lets somebody do it alone; the others fetch a responsible. Nothing: everybody may. */
  accord: Accord | undefined;
  /** Those that are offered, or the one there is, which nobody types. */
  motifs: readonly TexteStocke[] | TexteStocke;
  /** Holds the caller's own fields, each a `ChampDe` that tells what is wrong with it. Its `cle` is that of the write. */
  formulaire?: Formulaire<SaisieMotivee>;
  /** Check of what no field holds: the text of a refusal, or nothing. */
  verifier?: () => string | undefined;
  /** The caller's fields, above the reason. */
  children?: ReactNode;
  /** The window stays busy until its owner removes it; a failure shows in it. */
  onValide: (motif: string, valideParId: IdPersonne) => unknown;
  onFermer: () => void;
}

const etapesDe = (avecMotif: boolean) => [
  { cle: "motif", titre: avecMotif ? traduire("Motif") : traduire("Opération") },
  { cle: "code", titre: traduire("Validation du gérant") },
];

/** Asks why a sensitive action is done and, of whoever may not do it alone, the code of a responsible. */
export function FenetreMotif(proprietes: ProprietesMotif) {
  const { titre, icone, danger = false, motifs, formulaire, onFermer } = proprietes;
  const aApprouver = useDemandeAccord(proprietes.accord);
  const [avecCode, setAvecCode] = useState(false);
  const propre = useFormulaire<SaisieMotivee>({ bref: true, depart: () => ({ motif: "" }) });
  const saisie = formulaire ?? propre;
  const saisi = useValeurs(saisie, (valeurs) => valeurs.motif ?? "");
  const fixe = typeof motifs === "string";
  const motif = fixe ? motifs : motifAStocker(saisi.trim(), motifs);
  const [refuse, setRefuse] = useState(false);
  const [echec, setEchec] = useState("");
  const [occupe, setOccupe] = useState(false);
  const champs = useRef<HTMLDivElement>(null);
  const champMotif = useRef<HTMLInputElement>(null);
  const montrerEchec = useEchec(setEchec);

  const verifier = () => (motif || fixe ? proprietes.verifier?.() : traduire("Indiquez un motif."));
  // What it asks for may be done beside the window: it goes, and another may take its place.
  const refus = useStore(donneesLocales, () => (refuse ? verifier() : undefined));

  const ecrire = (valideParId: IdPersonne) => saisie.ecrire(() => proprietes.onValide(motif, valideParId));

  /** Checked again: another till may have done the same while a responsible was fetched. */
  const ecrireApprouve = async (valideParId: IdPersonne) => {
    await relireDonnees();
    if (!proprietes.verifier?.()) return ecrire(valideParId);
    setRefuse(true);
    setAvecCode(false);
  };

  const confirmer = async () => {
    if (occupe) return;
    if (formulaire && champs.current && arreterSur(champs.current, formulaire.controler)) return;
    const arrete = !!verifier();
    setRefuse(arrete);
    setEchec("");
    if (arrete) return;
    if (aApprouver) return setAvecCode(true);
    setOccupe(true);
    try {
      await ecrire(auteurCourant());
    } catch (echec) {
      montrerEchec(echec);
      setOccupe(false);
    }
  };

  /** A reader ends each code with Enter: it leads to the reason, and never confirms what was scanned into a field. */
  const quitterChamp = (evenement: KeyboardEvent) => {
    if (evenement.key !== "Enter" || evenement.defaultPrevented) return;
    const { ctrlKey, metaKey, target } = evenement;
    if (ctrlKey || metaKey) void confirmer();
    else if (target instanceof HTMLInputElement && champMotif.current) champMotif.current.focus();
    else return;
    evenement.preventDefault();
  };

  return (
    <Fenetre
      titre={titre}
      icone={icone}
      danger={danger}
      saisie={() => occupe && "ecrite"}
      onFermer={onFermer}
      pied={
        !avecCode && (
          <>
            <BoutonQuitter onClick={onFermer}>{danger && traduire("Garder")}</BoutonQuitter>
            <Bouton
              variante={danger ? "destructif" : "principal"}
              icone={aApprouver ? ShieldCheck : undefined}
              chargement={occupe}
              onClick={confirmer}
              className="grow"
            >
              {aApprouver
                ? traduire("Demander la validation")
                : danger
                  ? traduire("Confirmer l'annulation")
                  : traduire("Confirmer")}
            </Bouton>
          </>
        )
      }
    >
      <GardeSaisie de={saisie} />
      {(aApprouver || avecCode) && (
        <FilEtapes etapes={etapesDe(!fixe)} rang={avecCode ? 1 : 0} className="mb-5" />
      )}
      {avecCode ? (
        <SaisieCodeGerant
          titre={titre}
          montant={proprietes.montant}
          total={proprietes.total}
          precision={traduire("Motif : {motif}", { motif: traduireStocke(motif) })}
          onValide={ecrireApprouve}
        >
          <Bouton variante="fantome" icone={ArrowLeft} onClick={() => setAvecCode(false)}>
            {fixe ? traduire("Retour") : traduire("Modifier le motif")}
          </Bouton>
        </SaisieCodeGerant>
      ) : (
        <div className="flex flex-col gap-4">
          {/* biome-ignore lint/a11y/noStaticElementInteractions: only follows the keys of its fields */}
          <div ref={champs} className="contents" onKeyDown={quitterChamp}>
            {proprietes.children}
          </div>
          {!fixe && (
            <ChoixMotif
              champ={champMotif}
              motifs={motifs}
              valeur={saisi}
              onChange={(texte) => saisie.changer({ motif: texte })}
              onEntree={confirmer}
            />
          )}
          <Refus>{echec || refus}</Refus>
        </div>
      )}
    </Fenetre>
  );
}

interface ProprietesChoix {
  champ: RefObject<HTMLInputElement | null>;
  motifs: readonly TexteStocke[];
  valeur: string;
  onChange: (motif: string) => void;
  onEntree: () => void;
}

const ChoixMotif = ({ champ, motifs, valeur, onChange, onEntree }: ProprietesChoix) => (
  <div>
    <p className="intitule">{traduire("Motif")}</p>
    {motifs.length > 0 && (
      <ChoixRapides options={motifsProposes(motifs)} actif={valeur} onChoisir={onChange} className="mb-2.5" />
    )}
    <SaisieTexte
      ref={champ}
      aria-label={traduire("Autre motif")}
      placeholder={traduire("Ou précisez un autre motif…")}
      valeur={valeur}
      onChange={onChange}
      onKeyDown={(evenement) => {
        if (evenement.key !== "Enter") return;
        evenement.preventDefault();
        onEntree();
      }}
    />
  </div>
);
