/*
 * Asks for a format and a number of copies, then prints one label that many times and closes. The
 * two answers are linked: choosing a format also resets the copies to the usual number for it. The
 * count shown, the state of the button and the printing all use the same capped number.
 */
import { Printer } from "lucide-react";
import { useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import {
  etiquettesParPlanche,
  type FormatEtiquettes,
  formatEtiquettesChoisi,
} from "@/devices/pages/etiquettes";
import { type EtiquettePrix, imprimerEtiquettesPrix } from "@/devices/pages/etiquettesPrix";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Champ } from "@/ui/forms/Champ";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { ChoixFormat, NombreEtiquettes } from "./ChoixFormat";

/**
 * Applied both by the field and by the calculation of `nombre`, so the printing keeps to it
 * whatever the state holds.
 */
const COPIES_MAX = 500;

/** A whole sheet, or one label of a roll. */
const copiesUsuelles = (format: FormatEtiquettes) => (format === "a4" ? etiquettesParPlanche : 1);

interface Proprietes {
  etiquette: EtiquettePrix;
  onFermer: () => void;
}

/** The same label as many times as there are pieces to stick it on. */
export function FenetreEtiquettesArticle({ etiquette, onFermer }: Proprietes) {
  const [format, setFormat] = useState(formatEtiquettesChoisi);
  // The first number suits the format that the dialog opens with: a full sheet for A4, otherwise
  // 1.
  const [copies, setCopies] = useState<number | undefined>(() => copiesUsuelles(format));
  // An emptied field leaves `copies` undefined and gives 0 here, which disables the button.
  const nombre = Math.min(COPIES_MAX, copies ?? 0);
  return (
    <Fenetre
      titre={traduire("Imprimer des étiquettes")}
      description={traduire("{nom} · prix et code-barres", { nom: etiquette.nom })}
      icone={Printer}
      onFermer={onFermer}
      pied={
        <>
          <NombreEtiquettes nombre={nombre} format={format} />
          <Bouton
            variante="principal"
            icone={Printer}
            disabled={!nombre}
            onClick={() => {
              // Each copy is an entry of the list, all of them the same object: 3 copies make a
              // list of three. The dialog closes only after the list is handed over.
              imprimerEtiquettesPrix(Array(nombre).fill(etiquette), format);
              onFermer();
            }}
          >
            {traduire("Imprimer")}
          </Bouton>
        </>
      }
    >
      <div className="flex flex-col gap-5">
        <ChoixFormat
          valeur={format}
          onChange={(choisi) => {
            setFormat(choisi);
            // Replaces even a number typed by hand, since it was meant for the former format: 30
            // copies on A4 become 1 on a roll.
            setCopies(copiesUsuelles(choisi));
          }}
        />
        <Champ
          libelle={traduire("Nombre d’étiquettes")}
          aide={format === "a4" && traduire("Une planche A4 en compte {n}.", { n: etiquettesParPlanche })}
        >
          <SaisieDecimale valeur={copies} onChange={setCopies} decimales={0} max={COPIES_MAX} />
        </Champ>
      </div>
    </Fenetre>
  );
}
