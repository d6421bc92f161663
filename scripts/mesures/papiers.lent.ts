/*
 * Times how long pdfDocument takes to lay out one invoice. The drawn pictures and the twenty lines
 * are put together once, then the same object goes through pdfDocument ESSAIS times, and the times
 * end in a single figure with its limit. Nothing is shown or saved: what the call returns is
 * dropped, as the duration alone matters.
 */
import { pdfDocument } from "@/devices/pages/pdfDocument";
import type { DocumentA4 } from "@/domain/documents/documentA4";
import { type MesurePage, mediane } from "./mesure";

const ESSAIS = 5;

/** A drawing on transparent paper, as signatures and stamps are kept. */
function dessin(largeur: number, hauteur: number, traits: number): string {
  const toile = document.createElement("canvas");
  [toile.width, toile.height] = [largeur, hauteur];
  const encre = toile.getContext("2d") as CanvasRenderingContext2D;
  encre.lineWidth = 5;
  for (let i = 0; i < traits; i++) {
    // All that varies comes from i, so two runs draw the same picture and stay comparable. For i =
    // 10 on the 600 × 260 logo: hue 10, centre (370, 90), radius 70. The arc stops at 5 radians,
    // short of a full turn.
    encre.strokeStyle = `hsl(${(i * 37) % 360} 70% 35%)`;
    encre.beginPath();
    encre.arc((i * 97) % largeur, (i * 61) % hauteur, 20 + ((i * 13) % 80), 0, 5);
    encre.stroke();
  }
  return toile.toDataURL("image/png");
}

/** An invoice with all the pictures that an establishment may put on it, in the sizes that the settings keep. */
const mesurer: MesurePage = async () => {
  const papier: DocumentA4 = {
    nomFichier: "Facture",
    emetteur: { nom: "Chez Aïcha", lignes: ["Douala"] },
    marque: { couleur: "#1D2B45", modele: "classique", logo: dessin(600, 260, 60) },
    titre: "FACTURE",
    numero: "N° 7",
    infos: [],
    client: { nom: "Awa", lignes: [] },
    colonnes: [{ libelle: "Désignation" }, { libelle: "Montant", droite: true }],
    lignes: Array.from({ length: 20 }, (_, i) => ({ cellules: [`Sac de ciment ${i}`, "1 000 F"] })),
    signatures: ["Le client", "Pour nous"],
    visa: { cote: 1, signature: dessin(520, 220, 12), cachet: dessin(380, 380, 25) },
  };
  // The canvases are already encoded as PNG by now, inside papier, so that work stays out of the
  // times.
  const temps: number[] = [];
  for (let essai = 0; essai < ESSAIS; essai++) {
    const debut = performance.now();
    pdfDocument(papier);
    temps.push(performance.now() - debut);
  }
  return [
    {
      quoi: "PDF with logo, signature and stamp, CPU ÷ 4",
      valeur: mediane(temps),
      unite: "ms",
      auPlus: 700,
    },
  ];
};
export default mesurer;
