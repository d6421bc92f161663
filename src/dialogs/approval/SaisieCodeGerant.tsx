import { ShieldCheck } from "lucide-react";
import { type ReactNode, useCallback, useEffect, useRef, useState } from "react";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { journaliser } from "@/core/data/ecrireDocument";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { Encart } from "@/ui/blocks/Encart";
import { Montant } from "@/ui/blocks/Montant";
import { useSaisieEnCours } from "@/ui/blocks/saisieEnCours";
import { PaveCode } from "@/ui/forms/PaveCode";
import { useEchec } from "@/ui/forms/useEcriture";
import { essayerCode } from "./limiteCodesIncorrects";
import { trouverApprobateur } from "./trouverApprobateur";

/** What whoever types the code approves by it. */
export interface Enjeu {
  titre: string;
  /** In minor units, or nothing where no money is at stake. */
  montant: number | undefined;
  /** What the amount is a part of. */
  total?: number;
}

interface Proprietes extends Enjeu {
  /** The pad stays busy until its owner removes it; a failure shows under it. */
  onValide: (valideParId: IdPersonne) => unknown;
  /** Above and below the sentence that asks for the code. */
  explication?: string;
  precision?: string;
  /** The way back. */
  children: ReactNode;
}

/** The code of an owner or a manager, under what is at stake. */
export function SaisieCodeGerant({
  titre,
  montant,
  total,
  explication,
  precision,
  onValide,
  children,
}: Proprietes) {
  const [code, setCode] = useState("");
  const [erreur, setErreur] = useState("");
  const [occupe, setOccupe] = useState(false);
  const montrerEchec = useEchec(setErreur);
  const ouvert = useRef(true);
  useEffect(() => {
    ouvert.current = true;
    return () => {
      ouvert.current = false;
    };
  }, []);
  useSaisieEnCours(useCallback(() => occupe && "ecrite", [occupe]));

  const verifier = async () => {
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
      if (!approbateur) journaliser(auteurCourant(), "gerant.code_incorrect", titre).catch(() => {});
      // Closed while the code was checked: the person gave the action up.
      if (!ouvert.current) return;
      if (approbateur) return await onValide(approbateur._id);
      setErreur(traduire("Code gérant incorrect."));
      setCode("");
    } catch (echec) {
      montrerEchec(echec);
    }
    setOccupe(false);
  };

  return (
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
        {precision && <span className="mt-0.5 block text-xs text-encre-2">{precision}</span>}
      </Encart>
      <PaveCode
        valeur={code}
        onChange={(chiffres) => {
          setCode(chiffres);
          setErreur("");
        }}
        onValider={verifier}
        occupe={occupe}
        erreur={!!erreur}
      />
      <p role="alert" className="mt-4 min-h-5 text-center text-petit text-danger">
        {erreur}
      </p>
      <fieldset disabled={occupe} className="mt-1 flex justify-center">
        {children}
      </fieldset>
    </>
  );
}
