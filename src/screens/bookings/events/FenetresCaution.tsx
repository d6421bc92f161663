/*
 * Two windows for the security deposit of an event: one takes it in cash, the other gives it back
 * after the inspection, less what is kept. Both rest on the same cash window, which supplies the
 * reason and the drawer details that go into the write. Each passes a movement id made from the
 * event and the direction, so the deposit coming in and going out are distinct movements of one
 * event. After a write both reread the data, then notify and close.
 */
import { ClipboardCheck, HandCoins } from "lucide-react";
import { useState } from "react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { refusAttente } from "@/core/data/retour";
import { notifier } from "@/core/device/notifications";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { FenetreEspeces } from "@/dialogs/till/FenetreEspeces";
import { cautionEvenement } from "@/domain/bookings/evenements";
import { cautionSansCaisse } from "@/domain/bookings/textesEvenement";
import { LigneInfo } from "@/ui/blocks/CadreCarte";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { encaisserCaution, idMouvementCaution, rendreCaution } from "@/writers/bookings/evenements";
import type { SuiteEvenements } from "./fenetres";
import { useEvenement } from "./useEvenements";

type Proprietes = { evenementId: string } & SuiteEvenements;

/** The security deposit enters the drawer: it is no sale. */
export function FenetreEncaisserCaution({ evenementId, onFermer }: Proprietes) {
  const { evenement } = useEvenement(evenementId);
  const { numero, client, caution = 0 } = evenement;
  // Starts from the deposit agreed on the quote, or 0 without one, and can be changed to what was
  // really handed over. The amount typed is the one recorded.
  const [montant, setMontant] = useState(caution);
  return (
    <FenetreEspeces
      titre={traduire("Caution de l’événement {numero}", { numero })}
      icone={HandCoins}
      sens="entree"
      montant={montant}
      id={idMouvementCaution(evenementId, "entree")}
      sansCaisse={cautionSansCaisse()}
      motifs={enFrancais("Caution {numero} · {client}", { numero, client: client.nom })}
      verifier={() => (montant > 0 ? refusAttente() : traduire("Indiquez le montant reçu."))}
      enregistrer={async (_motif, tiroir) => {
        // The typed amount is spread last, so it wins over an amount the drawer details might
        // carry.
        await encaisserCaution(evenement, { ...tiroir, montant });
        await relireDonnees();
        notifier(traduire("Caution encaissée"), { detail: joindre(numero, formaterMontant(montant)) });
        onFermer();
      }}
      onFermer={onFermer}
    >
      <Champ
        libelle={traduire("Montant reçu en espèces")}
        aide={traduire(
          "Hors chiffre d’affaires : la caution entre dans le tiroir et en ressort à sa restitution.",
        )}
      >
        <SaisieSomme autoFocus grand valeur={montant} onChange={setMontant} />
      </Champ>
    </FenetreEspeces>
  );
}

/**
 * Shares of the deposit offered as quick choices for the amount kept, rounded to a whole unit: for
 * 100 000 received they are 25 000, 50 000 and 100 000.
 */
const PARTS = [25, 50, 100];

/** The inspection of the premises: the deposit goes back to the client, less what was broken. */
export function FenetreEtatLieux({ evenementId, onFermer }: Proprietes) {
  const { donnees, evenement } = useEvenement(evenementId);
  const { numero } = evenement;
  // Worked out once, at opening, from what was received and not from what the quote asked for. A
  // refresh of the data cannot move the limit while the amount kept is being typed.
  const [recue] = useState(() => cautionEvenement(donnees, evenement).recue);
  const [retenue, setRetenue] = useState(0);
  // With 100 000 received and 30 000 kept, 70 000 goes back. The cap keeps this from going below
  // 0: typing 120 000 shows 0 to return, while the check refuses it as more than was received.
  const montant = recue - Math.min(recue, retenue);
  return (
    <FenetreEspeces
      titre={traduire("État des lieux · {numero}", { numero })}
      icone={ClipboardCheck}
      montant={montant}
      total={recue}
      id={idMouvementCaution(evenementId, "sortie")}
      sansCaisse={cautionSansCaisse()}
      motifs={[
        enFrancais("Salle rendue en bon état"),
        enFrancais("Casse ou dégâts"),
        enFrancais("Nettoyage"),
        enFrancais("Heures dépassées"),
        enFrancais("Note du jour J impayée"),
      ]}
      verifier={() => (retenue > recue ? traduire("La retenue dépasse la caution reçue.") : refusAttente())}
      enregistrer={async (motif, tiroir) => {
        // For an amount kept that passes the check, the two sums add up to the deposit received,
        // so the record tells where all of it went.
        await rendreCaution(evenement, { ...tiroir, montant, retenue, motif });
        await relireDonnees();
        notifier(traduire("État des lieux enregistré"), {
          detail: joindre(
            numero,
            traduire("{montant} rendus", { montant: formaterMontant(montant) }),
            retenue > 0 && traduire("{montant} retenus", { montant: formaterMontant(retenue) }),
          ),
        });
        onFermer();
      }}
      onFermer={onFermer}
    >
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
        <LigneInfo libelle={traduire("Rendu au client")} valeur={formaterMontant(montant)} />
      </dl>
    </FenetreEspeces>
  );
}
