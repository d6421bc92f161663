import { ClipboardCheck, HandCoins } from "lucide-react";
import { useState } from "react";
import { niveauDroit } from "@/core/access/droits";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { FenetreMotifCodeGerant } from "@/dialogs/approval/FenetreMotifCodeGerant";
import { cautionEvenement } from "@/domain/bookings/evenements";
import { bilanSession, sessionOuverte } from "@/domain/till/bilanSession";
import { LigneInfo } from "@/ui/blocks/CadreCarte";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { encaisserCaution, rendreCaution } from "@/writers/bookings/evenements";
import type { SuiteEvenements } from "./fenetres";
import { useEvenement } from "./useEvenements";

type Proprietes = { evenementId: string } & SuiteEvenements;

const session = () => sessionOuverte(donneesLocales.getState(), utilisateurCourant()._id);
const refusSansCaisse = () => traduire("Ouvrez votre caisse : la caution passe par les espèces du tiroir.");

/** The security deposit enters the drawer: it is no sale. */
export function FenetreEncaisserCaution({ evenementId, onFermer }: Proprietes) {
  const { evenement } = useEvenement(evenementId);
  const { numero, client, caution = 0 } = evenement;
  const [montant, setMontant] = useState(caution);
  const { _id: parId, role } = utilisateurCourant();
  return (
    <FenetreMotifCodeGerant
      titre={traduire("Caution de l’événement {numero}", { numero })}
      icone={HandCoins}
      besoinPinGerant={niveauDroit(role, "caisse.entree") === "gerant"}
      utilisateurId={parId}
      motifsRapides={[]}
      motifAuto={traduire("Caution {numero} · {client}", { numero, client: client.nom })}
      verifier={() =>
        !session() ? refusSansCaisse() : montant > 0 ? undefined : traduire("Indiquez le montant reçu.")
      }
      enfants={
        <Champ
          libelle={traduire("Montant reçu en espèces")}
          aide={traduire(
            "Hors chiffre d’affaires : la caution entre dans le tiroir et en ressort à sa restitution.",
          )}
        >
          <SaisieSomme autoFocus grand valeur={montant} onChange={setMontant} />
        </Champ>
      }
      onValide={async (_motif, valideParId) => {
        const sessionId = session()?._id ?? "";
        await encaisserCaution(evenement, { montant, sessionId, parId, valideParId });
        await relireDonnees();
        notifier(traduire("Caution encaissée"), { detail: joindre(numero, formaterMontant(montant)) });
        onFermer();
      }}
      onFermer={onFermer}
    />
  );
}

const PARTS = [25, 50, 100];

/** The inspection of the premises: the deposit goes back to the client, less what was broken. */
export function FenetreEtatLieux({ evenementId, onFermer }: Proprietes) {
  const { donnees, evenement } = useEvenement(evenementId);
  const { numero } = evenement;
  const [recue] = useState(() => cautionEvenement(donnees, evenement).recue);
  const [retenue, setRetenue] = useState(0);
  const { _id: parId, role } = utilisateurCourant();
  const rendu = recue - Math.min(recue, retenue);
  const verifier = () => {
    const ouverte = session();
    if (!ouverte) return refusSansCaisse();
    if (retenue > recue) return traduire("La retenue dépasse la caution reçue.");
    if (rendu > bilanSession(donneesLocales.getState(), ouverte).attendues)
      return traduire("Le tiroir ne contient pas assez d’espèces.");
  };
  return (
    <FenetreMotifCodeGerant
      titre={traduire("État des lieux · {numero}", { numero })}
      icone={ClipboardCheck}
      besoinPinGerant={niveauDroit(role, "caisse.sortie") === "gerant"}
      utilisateurId={parId}
      motifsRapides={[
        traduire("Salle rendue en bon état"),
        traduire("Casse ou dégâts"),
        traduire("Nettoyage"),
        traduire("Heures dépassées"),
        traduire("Note du jour J impayée"),
      ]}
      verifier={verifier}
      enfants={
        <>
          <Champ
            libelle={traduire("Retenue¦caution")}
            aide={traduire("Laissez vide si la salle est rendue en bon état : toute la caution est rendue.")}
          >
            <SaisieSomme autoFocus valeur={retenue} onChange={setRetenue} />
          </Champ>
          <ChoixRapides
            options={PARTS.map((part) => ({
              libelle: traduire("{n} %", { n: part }),
              valeur: Math.round((recue * part) / 100),
            }))}
            actif={retenue || undefined}
            onChoisir={setRetenue}
          />
          <dl>
            <LigneInfo libelle={traduire("Rendu au client")} valeur={formaterMontant(rendu)} />
          </dl>
        </>
      }
      onValide={async (motif, valideParId) => {
        const sessionId = session()?._id ?? "";
        await rendreCaution(evenement, { montant: rendu, retenue, motif, sessionId, parId, valideParId });
        await relireDonnees();
        notifier(traduire("État des lieux enregistré"), {
          detail: joindre(
            numero,
            traduire("{montant} rendus", { montant: formaterMontant(rendu) }),
            retenue > 0 && traduire("{montant} retenus", { montant: formaterMontant(retenue) }),
          ),
        });
        onFermer();
      }}
      onFermer={onFermer}
    />
  );
}
