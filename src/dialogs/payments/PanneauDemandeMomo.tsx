/*
 * Takes a payment request from the form to its outcome. `envoyer` creates the request; storing it
 * in `demande` switches to the waiting view and starts `suivreDemande`, whose end goes through
 * `surFin` to a confirmation or back to the form with a reason. A request kept for `pour` is
 * picked up again on mount, so waiting can resume without a new send.
 */
import { LoaderCircle } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import type { Operateur } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { garderSession } from "@/core/device/verrouillageInactivite";
import { traduire } from "@/core/i18n/traduire";
import { LIBELLES_OPERATEURS } from "@/core/settings/operateurs";
import { formaterTelephone } from "@/core/settings/telephones";
import { Bouton } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";
import {
  type ConfigMomo,
  type DemandeMomo,
  demandeRetenue,
  demanderPour,
  oublierDemande,
  texteSansReponse,
} from "./demandeMomo";
import { type Destinataire, FormulaireDemandeMomo } from "./FormulaireDemandeMomo";
import { suivreDemande } from "./suivreDemande";

interface Proprietes {
  montant: number;
  parId: IdPersonne;
  config: ConfigMomo;
  /** The customer has paid: told once. */
  onConfirme: (demande: DemandeMomo) => void;
  /** Whether a request is on its way or waits for the customer; then `abandonner` gives it up, with its warning. */
  onAttente?: (enAttente: boolean, abandonner?: () => void) => void;
  /** Why no request may be sent for this amount. */
  verifier?: () => string | undefined;
  /** Order or client that the money is for: its request is found again after a reload. */
  pour: string;
  /** Id under which the payment will be recorded. */
  documentId: string;
  /** Of the customer, when they are known. */
  telephone?: string;
}

/** Asks the customer's phone for the money, and waits until they have paid or refused. */
export function PanneauDemandeMomo({
  montant,
  parId,
  config,
  onConfirme,
  onAttente,
  verifier,
  pour,
  documentId,
  telephone = "",
}: Proprietes) {
  // Read once, on mount. A kept entry with its request resumes the wait; one without it opens the
  // form with `texteSansReponse` and the phone used then.
  const [retenue] = useState(() => demandeRetenue(pour));
  const [demande, setDemande] = useState(retenue?.demande);
  const [envoi, setEnvoi] = useState(false);
  const [message, setMessage] = useState(retenue && !retenue.demande ? texteSansReponse : "");
  const [destinataire, setDestinataire] = useState<Destinataire>({ texte: retenue?.telephone ?? telephone });
  const [lecture, setLecture] = useState({ secondes: 0, perdue: false });
  // Number of the latest send, raised by each send and by giving up. An answer with an older
  // number is dropped: send 1 is on its way, giving up makes it 2, and the late answer finds that
  // 1 is not 2.
  const envois = useRef(0);
  // Covers both the sending and the wait for the customer, so the effect below holds through the
  // passage from one to the other.
  const enAttente = envoi || !!demande;

  // Stops the wait on this side only: the customer may still confirm, hence the warning. Raising
  // the counter discards a send still under way, and clearing `demande` ends the following.
  const abandonner = () => {
    envois.current++;
    setEnvoi(false);
    setDemande(undefined);
    oublierDemande(pour);
    setMessage(
      traduire(
        "Attente abandonnée. Si le client confirme malgré tout, le paiement ne sera pas enregistré : vérifiez avec lui avant de recommencer.",
      ),
    );
  };

  // On success `demande` stays set, so the form does not come back, and the kept request is not
  // forgotten here. Any other end forgets it and returns to the form, where `destinataire` still
  // holds the phone.
  const surFin = (finale: DemandeMomo) => {
    if (finale.statut === "reussi") {
      onAttente?.(false);
      onConfirme(finale);
      return;
    }
    oublierDemande(pour);
    setDemande(undefined);
    setMessage(finale.motif ? traduire(finale.motif) : traduire("Paiement refusé."));
  };

  // Gives the effects below the callbacks of the latest render without depending on them;
  // otherwise new functions from the parent would restart the following at each render.
  const rappels = useRef({ onAttente, abandonner, surFin });
  // Without a dependency list it runs after each render, and being declared first it refreshes the
  // callbacks before the other effects use them.
  useEffect(() => {
    rappels.current = { onAttente, abandonner, surFin };
  });

  // Holds the session for as long as the wait lasts. The cleanup also runs on unmount, so neither
  // the hold nor the parent's waiting state outlives the panel.
  useEffect(() => {
    if (!enAttente) return;
    rappels.current.onAttente?.(true, () => rappels.current.abandonner());
    const liberer = garderSession({ retenir: true });
    return () => {
      liberer();
      rappels.current.onAttente?.(false);
    };
  }, [enAttente]);

  useEffect(() => {
    if (!demande) return;
    setLecture({ secondes: 0, perdue: false });
    // What `suivreDemande` returns serves as the cleanup, which runs when the request changes or
    // the panel goes.
    return suivreDemande(demande, {
      surLecture: (secondes, perdue) => setLecture({ secondes, perdue }),
      surFin: (finale) => rappels.current.surFin(finale),
    });
  }, [demande]);

  const envoyer = async (telephone: string, operateur: Operateur) => {
    // Asked at the moment of sending. A refusal shows its reason and leaves before anything is
    // sent; otherwise the previous message is cleared.
    const refus = verifier?.();
    setMessage(refus ?? "");
    if (refus) return;
    const envoiCourant = ++envois.current;
    setEnvoi(true);
    try {
      const creee = await demanderPour(pour, documentId, { montant, telephone, operateur, parId });
      // Given up while it was on its way.
      if (envoiCourant !== envois.current) return;
      setDemande(creee);
    } catch (echec) {
      // A late failure is dropped too, or it would replace the warning shown on giving up.
      if (envoiCourant !== envois.current) return;
      setMessage((echec as Error).message);
    }
    // Reached by the current send alone. It comes after `setDemande`, so `enAttente` does not fall
    // to false in between.
    setEnvoi(false);
  };

  if (demande) return <AttenteClient demande={demande} {...lecture} onAbandonner={abandonner} />;
  return (
    <FormulaireDemandeMomo
      montant={montant}
      config={config}
      message={message}
      envoi={envoi}
      destinataire={destinataire}
      onChange={(saisi) => {
        // Any edit clears the old message, which turns the button from a resend back into a first
        // send.
        setDestinataire(saisi);
        setMessage("");
      }}
      onEnvoyer={envoyer}
    />
  );
}

interface ProprietesAttente {
  demande: DemandeMomo;
  secondes: number;
  perdue: boolean;
  onAbandonner: () => void;
}

/**
 * Multicaixa Express is confirmed in its application, the other operators with a secret code. A
 * lost connection takes the place of the elapsed seconds.
 */
const AttenteClient = ({ demande, secondes, perdue, onAbandonner }: ProprietesAttente) => (
  <div
    role="status"
    className="flex flex-col items-center rounded-xl border border-laiton/30 bg-laiton/5 px-4 py-6 text-center"
  >
    <LoaderCircle className="mb-3 size-8 animate-spin text-laiton" />
    <p className="text-titre font-semibold">{traduire("En attente du client")}</p>
    <p className="mt-1 text-petit text-encre-2">
      {traduire("Le {numero} doit confirmer", { numero: formaterTelephone(demande.telephone) })}{" "}
      <b className="text-encre">
        <Montant valeur={demande.montant} />
      </b>{" "}
      {demande.operateur === "mcx"
        ? traduire("dans son application Multicaixa Express.")
        : traduire("avec son code secret {operateur}.", {
            operateur: LIBELLES_OPERATEURS[demande.operateur],
          })}
    </p>
    <p className="chiffres mt-3 text-xs text-encre-3">
      {perdue
        ? traduire("Connexion perdue, nouvelle tentative…")
        : traduire("Demande envoyée il y a {secondes} s", { secondes })}
    </p>
    <Bouton variante="fantome" taille="sm" onClick={onAbandonner} className="mt-3">
      {traduire("Abandonner")}
    </Bouton>
  </div>
);
