import { ArrowLeft, ShieldCheck } from "lucide-react";
import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from "react";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { journaliser } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { Bouton } from "@/ui/blocks/Bouton";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { Encart } from "@/ui/blocks/Encart";
import { FilEtapes } from "@/ui/blocks/Etapes";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { Refus } from "@/ui/blocks/Refus";
import { arreterSur, GardeSaisie } from "@/ui/forms/CadreFormulaire";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { PaveCode } from "@/ui/forms/PaveCode";
import { Saisie } from "@/ui/forms/Saisie";
import { useEchec } from "@/ui/forms/useEcriture";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import type { Icone } from "@/ui/theme/classes";
import { essayerCode } from "./limiteCodesIncorrects";
import { trouverApprobateur } from "./trouverApprobateur";

/** What the form of such a window holds besides its own fields. */
export interface SaisieMotivee {
  motif?: string;
}

interface Proprietes {
  titre: string;
  icone: Icone;
  /** A destructive action. */
  danger?: boolean;
  besoinPinGerant: boolean;
  /** The signed-in person: the approver when no code is asked. */
  utilisateurId: IdPersonne;
  motifsRapides: readonly string[];
  /** A fixed reason: none is asked. */
  motifAuto?: string;
  /** What the approver reads when there is nothing to fill in: their code is asked at once. */
  explication?: string;
  /** What is at stake, in minor units: whoever types the code reads it, and the `total` it is a part of. */
  montant?: number;
  total?: number;
  /** Holds the caller's own fields, each a `ChampDe` that tells what is wrong with it. Its `cle` is that of the write. */
  formulaire?: Formulaire<SaisieMotivee>;
  /** Check of what no field holds: the text of a refusal, or nothing. */
  verifier?: () => string | undefined | null;
  /** The caller's fields, above the reason. */
  enfants?: ReactNode;
  /** The dialog stays busy until its owner removes it; a failure shows in it. */
  onValide: (motif: string, valideParId: IdPersonne) => unknown;
  onFermer: () => void;
}

const etapesDe = (avecMotif: boolean) => [
  { cle: "motif", titre: avecMotif ? traduire("Motif") : traduire("Opération") },
  { cle: "pin", titre: traduire("Validation du gérant") },
];

/** Asks why a sensitive action is done and, when it takes a responsible's approval, for the code of one. */
export function FenetreMotifCodeGerant({
  titre,
  icone,
  danger = false,
  besoinPinGerant,
  utilisateurId,
  motifsRapides,
  motifAuto,
  explication,
  montant,
  total,
  formulaire,
  verifier,
  enfants,
  onValide,
  onFermer,
}: Proprietes) {
  const [etape, setEtape] = useState<"motif" | "pin">(explication ? "pin" : "motif");
  const propre = useFormulaire<SaisieMotivee>({ bref: true, depart: () => ({ motif: "" }) });
  const saisie = formulaire ?? propre;
  const motifSaisi = useValeurs(saisie, (valeurs) => valeurs.motif ?? "");
  const [code, setCode] = useState("");
  const [erreur, setErreur] = useState("");
  const [occupe, setOccupe] = useState(false);
  const champs = useRef<HTMLDivElement>(null);
  const champMotif = useRef<HTMLInputElement>(null);
  const ouvert = useRef(true);
  useEffect(() => {
    ouvert.current = true;
    return () => {
      ouvert.current = false;
    };
  }, []);

  const montrerEchec = useEchec(setErreur);

  const motif = (motifAuto ?? motifSaisi).trim();

  const saisirMotif = (texte: string) => {
    saisie.changer({ motif: texte });
    setErreur("");
  };
  const saisirCode = (chiffres: string) => {
    setCode(chiffres);
    setErreur("");
  };

  const confirmer = async () => {
    if (occupe) return;
    if (formulaire && champs.current && arreterSur(champs.current, formulaire.controler)) return;
    const refus = motif || motifAuto !== undefined ? verifier?.() : traduire("Indiquez un motif.");
    setErreur(refus || "");
    if (refus) return;
    if (besoinPinGerant) return setEtape("pin");
    setOccupe(true);
    try {
      await saisie.ecrire(() => onValide(motif, utilisateurId));
    } catch (echec) {
      montrerEchec(echec);
      setOccupe(false);
    }
  };

  const verifierCode = async () => {
    if (occupe) return;
    setOccupe(true);
    setErreur("");
    try {
      const approbateur = await essayerCode(() =>
        trouverApprobateur(donneesLocales.getState().utilisateurs, code),
      ).catch((echec) => {
        setCode("");
        throw echec;
      });
      if (!approbateur) journaliser(utilisateurId, "gerant.code_incorrect", titre).catch(() => {});
      // Closed while the code was checked: the person gave the action up.
      if (!ouvert.current) return;
      if (approbateur) {
        await saisie.ecrire(() => onValide(motif, approbateur._id));
        return;
      }
      setErreur(traduire("Code gérant incorrect."));
      setCode("");
    } catch (echec) {
      montrerEchec(echec);
    }
    setOccupe(false);
  };

  /** A reader ends each code with Enter: it leads to the reason, and never confirms what was scanned into a field. */
  const quitterChamp = (evenement: KeyboardEvent) => {
    if (evenement.key !== "Enter" || evenement.defaultPrevented) return;
    if (evenement.ctrlKey || evenement.metaKey) {
      evenement.preventDefault();
      return void confirmer();
    }
    if (!(evenement.target instanceof HTMLInputElement) || !champMotif.current) return;
    evenement.preventDefault();
    champMotif.current.focus();
  };

  const revenir = () => {
    setEtape("motif");
    setCode("");
    setErreur("");
  };

  const libelleConfirmer = besoinPinGerant
    ? traduire("Demander la validation")
    : danger
      ? traduire("Confirmer l'annulation")
      : traduire("Confirmer");

  return (
    <Fenetre
      titre={titre}
      icone={icone}
      danger={danger}
      saisie={() => occupe && "ecrite"}
      onFermer={onFermer}
      pied={
        etape === "motif" && (
          <>
            <BoutonQuitter onClick={onFermer}>{danger && traduire("Garder")}</BoutonQuitter>
            <Bouton
              variante={danger ? "destructif" : "principal"}
              icone={besoinPinGerant ? ShieldCheck : undefined}
              chargement={occupe}
              onClick={confirmer}
              className="grow"
            >
              {libelleConfirmer}
            </Bouton>
          </>
        )
      }
    >
      <GardeSaisie de={saisie} />
      {besoinPinGerant && !explication && (
        <FilEtapes
          etapes={etapesDe(motifAuto === undefined)}
          rang={etape === "pin" ? 1 : 0}
          className="mb-5"
        />
      )}
      {etape === "motif" ? (
        <div className="flex flex-col gap-4">
          {/* biome-ignore lint/a11y/noStaticElementInteractions: only follows the keys of its fields */}
          <div ref={champs} className="contents" onKeyDown={quitterChamp}>
            {enfants}
          </div>
          {motifAuto === undefined && (
            <div>
              <p className="intitule">{traduire("Motif")}</p>
              {motifsRapides.length > 0 && (
                <ChoixRapides
                  options={motifsRapides.map((texte) => ({ libelle: texte, valeur: texte }))}
                  actif={motifSaisi}
                  onChoisir={saisirMotif}
                  className="mb-2.5"
                />
              )}
              <Saisie
                ref={champMotif}
                aria-label={traduire("Autre motif")}
                placeholder={traduire("Ou précisez un autre motif…")}
                value={motifSaisi}
                onChange={({ target }) => saisirMotif(target.value)}
                onKeyDown={(evenement) => {
                  if (evenement.key !== "Enter") return;
                  evenement.preventDefault();
                  confirmer();
                }}
              />
            </div>
          )}
          <Refus>{erreur}</Refus>
        </div>
      ) : (
        <>
          <Encart ton="laiton" icone={ShieldCheck} className="mb-5">
            {!!montant && (
              <p className="mb-1 flex flex-wrap items-baseline gap-x-2 text-encre">
                <Montant valeur={montant} className="text-2xl leading-8 font-bold" />
                {!!total && (
                  <span className="text-petit">
                    {traduire("sur {total}", { total: montantDansPhrase(total) })}
                  </span>
                )}
              </p>
            )}
            {explication && <p className="mb-1 text-encre">{explication}</p>}
            {traduire("Un gérant doit saisir son code pour autoriser cette opération.")}
            {!explication && (
              <span className="mt-0.5 block text-xs text-encre-2">
                {traduire("Motif : {motif}", { motif })}
              </span>
            )}
          </Encart>
          <PaveCode
            valeur={code}
            onChange={saisirCode}
            onValider={verifierCode}
            occupe={occupe}
            erreur={!!erreur}
          />
          <p role="alert" className="mt-4 min-h-5 text-center text-petit text-danger">
            {erreur}
          </p>
          {explication ? (
            <BoutonQuitter disabled={occupe} onClick={onFermer} className="mx-auto mt-1 flex" />
          ) : (
            <Bouton
              variante="fantome"
              icone={ArrowLeft}
              disabled={occupe}
              onClick={revenir}
              className="mx-auto mt-1 flex"
            >
              {motifAuto === undefined ? traduire("Modifier le motif") : traduire("Retour")}
            </Bouton>
          )}
        </>
      )}
    </Fenetre>
  );
}
