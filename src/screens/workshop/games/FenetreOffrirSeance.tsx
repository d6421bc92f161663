/*
 * Ends a session without charging its time, for a reason that FenetreMotif collects along with the
 * id of whoever approved it. A bill on which something has been paid is refused beforehand. After
 * the write, the data are reread to decide whether the bill can be closed at once or has to stay
 * open for what else is on it.
 */
import { CircleOff } from "lucide-react";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { FenetreMotif } from "@/dialogs/approval/FenetreMotif";
import { estPartagee, lignesCommande } from "@/domain/orders/partCommande";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { vendDuTemps } from "@/domain/workshop/tarifsJeux";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { terminerSansFacturer } from "@/writers/workshop/seances";
import type { SuiteJeux } from "./fenetres";
import { useFacture, useSeance } from "./useSeance";

/** Ends a game that nobody pays. */
export function FenetreOffrirSeance({ seanceId, onFermer }: { seanceId: string } & SuiteJeux) {
  const donnees = useListes();
  const { seance, jeu } = useSeance(seanceId);
  const facturer = useFacture();
  const { commandeId } = seance;
  // Just the lines that sell time. Other items on the same bill are not handed to the writer and
  // remain due.
  const lignes = lignesCommande(donnees, commandeId).filter(vendDuTemps);
  return (
    <FenetreMotif
      danger
      titre={traduire("Terminer sans facturer")}
      icone={CircleOff}
      accord="ligne.annuler"
      montant={facturer(seance, maintenantServeur()).montant}
      motifs={[
        enFrancais("Démarrée par erreur"),
        enFrancais("Panne du jeu"),
        enFrancais("Offerte par la maison"),
      ]}
      verifier={() =>
        totauxCommande(donnees, commandeId).paye > 0
          ? traduire("Une somme est déjà payée : terminez la partie, puis faites un retour sur son ticket.")
          : undefined
      }
      onValide={async (motif, valideParId) => {
        // Worked out again at validation, because the game went on while the reason was being
        // chosen. The amount shown in the window may be slightly lower.
        const facture = facturer(seance, maintenantServeur());
        await terminerSansFacturer({ seance, jeu, facture, lignes, motif, valideParId }, auteurCourant());
        await relireDonnees();
        // The state after the write; `donnees` still holds the one from before it.
        const apres = donneesLocales.getState();
        // The bill is closed with its ticket when it is not shared and nothing remains on it. If
        // drinks are still unpaid, for instance, it stays open so that they can be collected.
        if (!estPartagee(apres, commandeId) && !totauxCommande(apres, commandeId).reste)
          await cloturerAvecTicket(apres, commandeId, auteurCourant());
        notifier(traduire("Partie terminée"), { detail: jeu.nom });
        onFermer();
      }}
      onFermer={onFermer}
    />
  );
}
