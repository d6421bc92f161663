/*
 * Gives the form of an article its barcode, whether typed, scanned or generated, with a preview
 * once it is a valid EAN-13. The form's `codeBarre` is the one shared state: the reader zone, the
 * field and its buttons write to it, and the preview follows it.
 */
import { RefreshCw } from "lucide-react";
import { type ComponentProps, type ReactNode, useRef } from "react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import type { EtiquettePrix } from "@/devices/pages/etiquettesPrix";
import {
  codesDuProduit,
  ean13Valide,
  estCodeInterne,
  genererCodesInternes,
} from "@/domain/catalogue/codesBarres";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { codeLu, useCodesLus } from "@/ui/forms/lecteurCodesBarres";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";
import { ApercuCodeBarres } from "./etiquettes/ApercuCodeBarres";

/**
 * Reads the products of the local store at the time of the press, so that the new code avoids
 * theirs. A code that sits in an unsaved form isn't among them.
 */
function genererCode(): string {
  const pris = new Set(donneesLocales.getState().produits.flatMap(codesDuProduit));
  // An empty list of codes leaves the field empty instead of undefined.
  return genererCodesInternes(1, pris)[0] ?? "";
}

/**
 * The caller's properties are spread before the handlers, so they can replace the placeholder but
 * not the cleaning of the code. Spaces go at each change: "6 1234 5678 9012" is kept as
 * "6123456789012".
 */
export const SaisieCodeBarres = ({
  valeur,
  onChange,
  className,
  ...reste
}: ComponentProps<typeof SaisieTexte>) => (
  <SaisieTexte
    placeholder="6 1234 5678 9012"
    {...reste}
    data-code-barres=""
    valeur={valeur}
    onChange={(code) => onChange(code.replace(/\s/g, ""))}
    onKeyDown={(evenement) => {
      if (evenement.key !== "Enter") return;
      // A reader ends its code with it: the form isn't finished for that.
      evenement.preventDefault();
      // The value as it stands goes through `codeLu`, and the result replaces it.
      onChange(codeLu(valeur));
    }}
    maxLength={32}
    inputMode="numeric"
    className={classes("chiffres", className)}
  />
);

interface ArticleACode extends Pick<EtiquettePrix, "nom" | "prix" | "parPoids" | "mesure"> {
  codeBarre: string;
}

/** The fields of an article. Its code is read when it comes to hand, wherever the focus is: it becomes the barcode that misses. */
export function ZoneLecteur({ de, children }: { de: Formulaire<ArticleACode>; children: ReactNode }) {
  const zone = useRef<HTMLDivElement>(null);
  // The value is read when the code arrives, not at render. A code already there wins: with "111"
  // in the field, a scan of "222" leaves "111".
  useCodesLus((code) => de.changer({ codeBarre: de.etat.getState().valeurs.codeBarre || code }), zone);
  return <div ref={zone}>{children}</div>;
}

/** The barcode of an article: scanned, typed, or made here when its maker gave it none. */
export const ChampCodeBarres = ({ de }: { de: Formulaire<ArticleACode> }) => (
  <div className="flex flex-col gap-3">
    <ChampDe
      de={de}
      nom="codeBarre"
      libelle={traduire("Code-barres")}
      aide={traduire(
        "Scannez le code du fabricant, tapez-le, ou générez-en un pour un article qui n’en a pas.",
      )}
    >
      {({ valeur, onChange }) => (
        <span className="flex gap-2">
          <SaisieCodeBarres valeur={valeur} onChange={onChange} className="min-w-0 flex-1" />
          {!valeur && <Bouton onClick={() => onChange(genererCode())}>{traduire("Générer")}</Bouton>}
          {estCodeInterne(valeur) && (
            <BoutonIcone
              icone={RefreshCw}
              variante="secondaire"
              libelle={traduire("Générer un autre code")}
              onClick={() => onChange(genererCode())}
            />
          )}
        </span>
      )}
    </ChampDe>
    <Apercu de={de} />
  </div>
);

/**
 * Follows the code through `useValeurs`; the other values are handed over as a function, read when
 * the preview calls it.
 */
function Apercu({ de }: { de: Formulaire<ArticleACode> }) {
  const code = useValeurs(de, ({ codeBarre }) => codeBarre);
  return ean13Valide(code) && <ApercuCodeBarres code={code} lireArticle={() => de.etat.getState().valeurs} />;
}
