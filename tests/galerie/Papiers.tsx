import { useState } from "react";
import { STYLE_DOCUMENT_A4 } from "@/devices/pages/styleDocumentA4";
import { ApercuPage } from "@/ui/blocks/ApercuPage";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { FilEtapes, PiedEtapes, useEtapes } from "@/ui/blocks/Etapes";
import { Interrupteur } from "@/ui/forms/Interrupteur";
import { corpsFacture } from "./facture";
import { Groupe } from "./Groupe";
import { corpsReleve, STYLE_RELEVE } from "./releve";

export function Papiers() {
  const [choisi, setChoisi] = useState(false);
  const parcours = useEtapes([
    {
      cle: "fichier",
      titre: "Fichier",
      manque: !choisi && "Choisissez un fichier.",
      contenu: (
        <div className="flex items-center gap-3">
          Fichier choisi <Interrupteur libelle="Fichier choisi" actif={choisi} onChange={setChoisi} />
        </div>
      ),
    },
    { cle: "colonnes", titre: "Colonnes", contenu: "Les colonnes reconnues." },
    { cle: "resultat", titre: "Résultat", sansRetour: true, contenu: "120 clients importés." },
  ]);
  return (
    <>
      <Groupe titre="Étapes" className="">
        <CadreCarte className="flex flex-col gap-4 p-4">
          <FilEtapes de={parcours} />
          {parcours.contenu}
          <div className="flex items-center justify-end gap-2">
            <PiedEtapes de={parcours} terminer="Fermer" onTerminer={() => parcours.aller(0)} />
          </div>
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
