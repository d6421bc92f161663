import { FileDown, Printer, Send } from "lucide-react";
import { useState } from "react";
import { messageErreur, notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import {
  enregistrerFichier,
  nomFichierSur,
  partageFichiersPossible,
  partagerFichier,
} from "@/devices/output/fichiers";
import { imprimerDocument } from "@/devices/output/imprimerDocument";
import type { DocumentA4 } from "@/domain/documents/documentA4";
import { Bouton } from "@/ui/blocks/Bouton";
import { usePrechargement } from "@/ui/blocks/EcranDiffere";

type ActionDocument = "pdf" | "envoi";

interface Proprietes {
  /** Called at each action: the paper says what is true then. */
  papier: () => DocumentA4;
  libelleImprimer?: string;
  desactive?: boolean;
  /** Printing is what the window is for. */
  principal?: boolean;
  /** Called once the PDF was shared, not when the person gave it up. */
  onEnvoi?: () => unknown;
}

const chargerPdf = () => import("@/devices/pages/pdfDocument");
const PRECHARGES = [chargerPdf];

/** Whether the person has kept or shared it. */
async function remettre(papier: DocumentA4, action: ActionDocument): Promise<boolean> {
  const { pdfDocument } = await chargerPdf();
  const fichier = pdfDocument(papier);
  const nom = nomFichierSur(papier.nomFichier);
  return action === "pdf"
    ? enregistrerFichier(fichier, nom, traduire("PDF enregistré"))
    : partagerFichier(fichier, nom, papier.nomFichier);
}

/** Print, keep or send an A4 paper. */
export function ActionsDocument({
  papier,
  libelleImprimer = traduire("Imprimer"),
  desactive = false,
  principal = false,
  onEnvoi,
}: Proprietes) {
  usePrechargement(PRECHARGES);
  const [enCours, setEnCours] = useState<ActionDocument>();
  const agir = async (action: ActionDocument) => {
    setEnCours(action);
    try {
      const remis = await remettre(papier(), action);
      if (remis && action === "envoi") onEnvoi?.();
    } catch (erreur) {
      // Browsers open the share sheet only just after a press, and the first PDF may have taken longer.
      if (erreur instanceof DOMException && erreur.name === "NotAllowedError")
        notifier(traduire("Le PDF est prêt"), {
          ton: "info",
          detail: traduire("Appuyez encore sur Envoyer."),
        });
      else notifier(traduire("PDF impossible"), { ton: "erreur", detail: messageErreur(erreur) });
    }
    setEnCours(undefined);
  };
  const boutonPdf = (action: ActionDocument) => ({
    chargement: enCours === action,
    disabled: desactive || !!enCours,
    onClick: () => agir(action),
  });
  return (
    <>
      {partageFichiersPossible() && (
        <Bouton icone={Send} {...boutonPdf("envoi")}>
          {traduire("Envoyer")}
        </Bouton>
      )}
      <Bouton icone={FileDown} {...boutonPdf("pdf")}>
        {traduire("PDF")}
      </Bouton>
      <Bouton
        variante={principal ? "principal" : "secondaire"}
        icone={Printer}
        disabled={desactive}
        onClick={() => imprimerDocument(papier())}
      >
        {libelleImprimer}
      </Bouton>
    </>
  );
}
