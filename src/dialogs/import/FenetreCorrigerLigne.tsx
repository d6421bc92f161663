/*
 * Lets one line of the file be corrected in a window, with a text field for each column that was
 * recognised. The fields start from the raw cells of the file, each check sends the texts to
 * suite.relire and puts its error codes beside their fields, and saving hands the texts to
 * suite.corriger before closing.
 */
import { PencilLine } from "lucide-react";
import { useEffect } from "react";
import { traduire } from "@/core/i18n/traduire";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Erreurs } from "@/ui/forms/formulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { champDErreur, type LigneImport, messageErreurImport, titreChamp } from "./genresImport";
import type { FichierLu, SuiteImport, Textes } from "./useImport";

interface Proprietes {
  ligne: LigneImport;
  fichier: FichierLu;
  suite: SuiteImport;
  onFermer: () => void;
}

/** What a line of the file says, to be put right here rather than in the spreadsheet. */
export function FenetreCorrigerLigne({ ligne: { ligne }, fichier, suite, onFermer }: Proprietes) {
  const { colonnes } = fichier.lecture;
  const champs = [...colonnes.keys()];
  // The first thing that is wrong with a field says it best.
  const messages = (codes: readonly string[]): Erreurs<Textes> =>
    Object.fromEntries([...codes].reverse().map((code) => [champDErreur(code), messageErreurImport(code)]));

  const formulaire = useFormulaire<Textes>({
    depart: () => {
      const cellules = fichier.tableau.lignes[ligne - 1] ?? [];
      return Object.fromEntries(champs.map((champ) => [champ, cellules[colonnes.get(champ) ?? -1] ?? ""]));
    },
    // Of two codes for one field the first is kept: "code" and "codeDouble" both concern the
    // barcode, and the reversed order lets "code" overwrite the other.
    verifier: (textes) => messages(suite.relire(ligne, textes)),
    enregistrer: (textes) => {
      suite.corriger(ligne, textes);
      onFermer();
    },
  });
  // A refusal is kept beside the reading, by line number, so it can exist for a line whose cells
  // read well.
  const refus = fichier.refus.get(ligne);
  // Runs the checks as soon as the window opens, so the errors show before anything is typed.
  // `void` keeps the effect from returning a value that React would take for a cleanup.
  useEffect(() => void formulaire.controler(), [formulaire]);

  return (
    <Fenetre
      titre={traduire("Ligne {n}", { n: ligne })}
      icone={PencilLine}
      onFermer={onFermer}
      pied={<PiedFormulaire de={formulaire} onAnnuler={onFermer} />}
    >
      <CadreFormulaire de={formulaire}>
        {refus && <Encart ton="danger">{refus}</Encart>}
        {champs.map((champ) => (
          <ChampDe key={champ} de={formulaire} nom={champ} libelle={titreChamp(champ)}>
            {({ valeur = "", onChange }) => <SaisieTexte valeur={valeur} onChange={onChange} />}
          </ChampDe>
        ))}
      </CadreFormulaire>
    </Fenetre>
  );
}
