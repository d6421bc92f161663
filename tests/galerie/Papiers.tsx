/*
 * Shows a step indicator advanced by a button, then previews of printable pages built from a style
 * sheet and a body. The landscape preview reuses the statement style, with the first "A4" in its
 * text replaced by "A4 landscape", so it depends on that text being present.
 */
import { useState } from "react";
import { STYLE_DOCUMENT_A4 } from "@/devices/pages/styleDocumentA4";
import { ApercuPage } from "@/ui/blocks/ApercuPage";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { FilEtapes } from "@/ui/blocks/Etapes";
import { corpsFacture } from "./facture";
import { Groupe } from "./Groupe";
import { corpsReleve, STYLE_RELEVE } from "./releve";

export function Papiers() {
  // Index of the current step. The button is disabled at 2, which keeps it within the three
  // entries of etapes.
  const [rang, setRang] = useState(0);
  const etapes = ["Fichier", "Colonnes", "Résultat"].map((titre) => ({ cle: titre, titre }));
  return (
    <>
      <Groupe titre="Étapes" className="">
        <CadreCarte className="flex flex-col gap-4 p-4">
          <FilEtapes etapes={etapes} rang={rang} />
          <Bouton disabled={rang === 2} onClick={() => setRang(rang + 1)}>
            Continuer
          </Bouton>
        </CadreCarte>
      </Groupe>
      <Groupe titre="Pages à imprimer" className="grid grid-cols-[minmax(0,1fr)] gap-3 lg:grid-cols-2">
        <ApercuPage libelle="Relevé" style={STYLE_RELEVE} corps={corpsReleve(106)} />
        <ApercuPage
          libelle="Relevé couché"
          style={STYLE_RELEVE.replace("A4", "A4 landscape")}
          corps={corpsReleve(6)}
        />
        <ApercuPage libelle="Facture" style={STYLE_DOCUMENT_A4} corps={corpsFacture(49)} />
      </Groupe>
    </>
  );
}
