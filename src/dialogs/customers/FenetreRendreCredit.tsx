/*
 * Gives back all or part of a client's credit in cash, and records it as a movement out of the
 * till. The amount and the id of the movement are held here, while FenetreEspeces supplies the
 * reason and the till when it calls for the recording.
 */
import { HandCoins } from "lucide-react";
import { useState } from "react";
import { tirerId } from "@/core/data/ecrireDocument";
import { refusAttente } from "@/core/data/retour";
import { notifier } from "@/core/device/notifications";
import { type TexteStocke, traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { FenetreEspeces } from "@/dialogs/till/FenetreEspeces";
import { Encart } from "@/ui/blocks/Encart";
import { Champ } from "@/ui/forms/Champ";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { mouvementCaisse } from "@/writers/till/caisse";

interface Proprietes {
  clientId: string;
  nom: string;
  /** What the client holds as credit. */
  maximum: number;
  titre: string;
  motifs: readonly TexteStocke[];
  onFermer: () => void;
}

/** Gives a client's credit back in cash, from the till of the person who is signed in. */
export function FenetreRendreCredit({ clientId, nom, maximum, titre, motifs, onFermer }: Proprietes) {
  // What the client had when the dialog opened: their credit falls as soon as the refund is stored.
  const [credit] = useState(maximum);
  // Starts at the whole credit; the field can lower it to give back only a part.
  const [montant, setMontant] = useState(maximum);
  // Drawn once per opening and shared by the window and the write, so a second try after a failure
  // carries the same id.
  const [id] = useState(() => tirerId("mouvement_caisse"));
  return (
    <FenetreEspeces
      titre={titre}
      icone={HandCoins}
      accord="responsable"
      montant={montant}
      id={id}
      sansCaisse={traduire("Ouvrez votre caisse pour rendre l’argent au client.")}
      motifs={motifs}
      verifier={() => {
        if (montant <= 0) return traduire("Saisissez le montant rendu.");
        // Compares with the current maximum, not with the credit frozen at the opening. If it
        // falls from 5 000 to 2 000 meanwhile, 5 000 is refused although the text above the field
        // still says 5 000.
        if (montant > maximum)
          return traduire("{nom} n’a que {montant} à son crédit.", {
            nom,
            montant: formaterMontant(maximum),
          });
        return refusAttente();
      }}
      enregistrer={async (motif, tiroir) => {
        // The till is spread first, so the fields set here win over any of the same name.
        await mouvementCaisse(
          { ...tiroir, sens: "sortie", nature: "remboursement", montant, motif, clientId },
          id,
        );
        // Comes after the awaited write, so a failed refund is neither announced nor closes the
        // dialog from here.
        notifier(traduire("Argent rendu au client"), { detail: joindre(nom, formaterMontant(montant)) });
        onFermer();
      }}
      onFermer={onFermer}
    >
      <Encart ton="info">
        {traduire("{nom} a {montant} à son crédit. L’argent sort de votre caisse, en espèces.", {
          nom,
          montant: formaterMontant(credit),
        })}
      </Encart>
      <Champ libelle={traduire("Montant rendu")}>
        <SaisieSomme grand valeur={montant} onChange={setMontant} />
      </Champ>
    </FenetreEspeces>
  );
}
