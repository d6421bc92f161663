import { HandCoins } from "lucide-react";
import { useState } from "react";
import { useUtilisateur } from "@/core/access/session";
import type { IdPersonne } from "@/core/data/documents/formes";
import { estResponsable } from "@/core/data/documents/roles";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { deviseEtablissement } from "@/core/settings/reglagesEtablissement";
import { FenetreMotifCodeGerant } from "@/dialogs/approval/FenetreMotifCodeGerant";
import { bilanSession, sessionOuverte, verifierMouvementCaisse } from "@/domain/till/bilanSession";
import { Encart } from "@/ui/blocks/Encart";
import { Champ } from "@/ui/forms/Champ";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { mouvementCaisse } from "@/writers/till/caisse";

interface Proprietes {
  clientId: string;
  nom: string;
  /** What the client holds as credit. */
  maximum: number;
  titre: string;
  motifsRapides: readonly string[];
  onFermer: () => void;
}

/** Gives a client's credit back in cash, from the till of the person who is signed in. */
export function FenetreRendreCredit({ clientId, nom, maximum, titre, motifsRapides, onFermer }: Proprietes) {
  const utilisateur = useUtilisateur();
  // What the client had when the dialog opened: their credit falls as soon as the refund is stored.
  const [credit] = useState(maximum);
  const [saisie, setSaisie] = useState<number | undefined>(maximum);
  const [id] = useState(() => tirerId("mouvement_caisse"));
  if (!utilisateur) return null;
  const parId = utilisateur._id;
  const montant = saisie ?? 0;

  const sessionDe = () => sessionOuverte(donneesLocales.getState(), parId);
  const dejaRendu = () => indexerParId(donneesLocales.getState().mouvementsCaisse).has(id);

  const verifier = () => {
    if (dejaRendu()) return;
    const donnees = donneesLocales.getState();
    const session = sessionDe();
    if (!session) return traduire("Ouvrez votre caisse pour rendre l’argent au client.");
    if (montant <= 0) return traduire("Saisissez le montant rendu.");
    if (montant > maximum)
      return traduire("{nom} n’a que {montant} à son crédit.", { nom, montant: formaterMontant(maximum) });
    const refus = verifierMouvementCaisse(
      "sortie",
      montant,
      bilanSession(donnees, session).attendues,
      deviseEtablissement(),
    );
    if (refus === "tiroir") return traduire("Le tiroir ne contient pas assez d’espèces.");
    if (refus) return traduire("Montant invalide.");
  };

  const rendre = async (motif: string, valideParId: IdPersonne) => {
    // The credit may have been spent at another till while the manager came.
    const refus = verifier();
    const session = sessionDe();
    if (refus || !session)
      throw new Error(refus ?? traduire("Ouvrez votre caisse pour rendre l’argent au client."));
    await mouvementCaisse(
      {
        sessionId: session._id,
        sens: "sortie",
        nature: "remboursement",
        montant,
        motif,
        parId,
        clientId,
      },
      valideParId,
      id,
    );
    notifier(traduire("Argent rendu au client"), { detail: `${nom} · ${formaterMontant(montant)}` });
    onFermer();
  };

  return (
    <FenetreMotifCodeGerant
      titre={titre}
      icone={HandCoins}
      besoinPinGerant={!estResponsable(utilisateur.role)}
      utilisateurId={parId}
      montant={montant}
      motifsRapides={motifsRapides}
      verifier={verifier}
      enfants={
        <>
          <Encart ton="info">
            {traduire("{nom} a {montant} à son crédit. L’argent sort de votre caisse, en espèces.", {
              nom,
              montant: formaterMontant(credit),
            })}
          </Encart>
          <Champ libelle={traduire("Montant rendu")}>
            <SaisieMontant grand valeur={saisie} onChange={setSaisie} />
          </Champ>
        </>
      }
      onValide={rendre}
      onFermer={onFermer}
    />
  );
}
