/*
 * Sends a mobile money request to a customer's phone and follows it to its end. The panel holds
 * the state and shows one of two views: the form while there is no request, the waiting view once
 * there is one. A request is retained under `pour` as soon as it is created, so that a panel
 * mounted later resumes following it instead of sending another. A refusal or an abandonment drops
 * it and brings the form back with a message; a success is handed to the parent through
 * `onConfirme`.
 */
import { LoaderCircle, RotateCcw, Smartphone } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import type { Operateur } from "@/core/data/documents/commun";
import { garderSession } from "@/core/device/verrouillageInactivite";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { reglagesCourants } from "@/core/settings/reglagesEtablissement";
import {
  autreOperateurMz,
  exempleTelephone,
  formaterTelephone,
  LIBELLES_OPERATEURS,
  normaliserTelephone,
  operateurDuNumero,
  operateursPays,
} from "@/core/settings/telephones";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { Champ } from "@/ui/forms/Champ";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { Saisie } from "@/ui/forms/Saisie";
import {
  type ConfigMomo,
  type DemandeMomo,
  demandeRetenue,
  demanderPaiementMomo,
  retenirDemande,
} from "./demandeMomo";
import { Refus } from "./Refus";
import { suivreDemande } from "./suivreDemande";

interface Proprietes {
  montant: number;
  parId: string;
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
}: Proprietes) {
  // Starts from the retained request if there is one, so the first view is then the waiting one
  // and the effect below follows it at once.
  const [demande, setDemande] = useState<DemandeMomo | undefined>(() => demandeRetenue(pour)?.demande);
  const [envoi, setEnvoi] = useState(false);
  const [message, setMessage] = useState("");
  const [destinataire, setDestinataire] = useState<Destinataire>({ texte: "" });
  const [lecture, setLecture] = useState({ secondes: 0, perdue: false });
  // Number of the latest sending, also raised by an abandonment. An answer whose number is no
  // longer the current one is ignored. It is a ref because an `envoyer` already running must see
  // the new value, which a state captured in its closure would not give.
  const envois = useRef(0);
  const enAttente = envoi || !!demande;

  // Raising the counter disowns a sending still on its way: sent as number 1, it finds 2 when its
  // answer comes and changes nothing. For a request already created, clearing `demande` ends the
  // following through the effect's cleanup.
  const abandonner = () => {
    envois.current++;
    setEnvoi(false);
    setDemande(undefined);
    retenirDemande(pour, undefined);
    setMessage(
      traduire(
        "Attente abandonnée. Si le client confirme malgré tout, le paiement ne sera pas enregistré : vérifiez avec lui avant de recommencer.",
      ),
    );
  };

  // On success the parent hears that the wait is over before it receives the payment, and the
  // retained request is left in place. On any other end the request is forgotten, so that a reload
  // does not bring it back, and the form returns with the reason.
  const surFin = (finale: DemandeMomo) => {
    if (finale.statut === "reussi") {
      onAttente?.(false);
      onConfirme(finale);
      return;
    }
    retenirDemande(pour, undefined);
    setDemande(undefined);
    setMessage(finale.motif ? traduire(finale.motif) : traduire("Paiement refusé."));
  };

  // Latest versions of the callbacks, which are new functions at each render. The effects below
  // read them from here instead of depending on them; otherwise each render would stop and restart
  // the wait and the following.
  const rappels = useRef({ onAttente, abandonner, surFin });
  // Has no dependency list, so it runs after each render. It must stay above the other effects:
  // React runs them in order, and those must find the fresh callbacks.
  useEffect(() => {
    rappels.current = { onAttente, abandonner, surFin };
  });

  // Covers the sending and the wait for the customer as one period, since `enAttente` stays true
  // from one to the other. The cleanup also runs when the panel unmounts, so the session is
  // released and the parent told in that case too.
  useEffect(() => {
    if (!enAttente) return;
    // The parent receives a wrapper and not `abandonner` itself, so a call made much later still
    // reaches the latest version.
    rappels.current.onAttente?.(true, () => rappels.current.abandonner());
    const liberer = garderSession({ retenir: true });
    return () => {
      liberer();
      rappels.current.onAttente?.(false);
    };
  }, [enAttente]);

  // Depends on the request object itself: a new one resets the counter on screen and starts a new
  // following. The function returned by `suivreDemande` serves as the cleanup and ends the
  // previous one.
  useEffect(() => {
    if (!demande) return;
    setLecture({ secondes: 0, perdue: false });
    return suivreDemande(demande, {
      surLecture: (secondes, perdue) => setLecture({ secondes, perdue }),
      surFin: (finale) => rappels.current.surFin(finale),
    });
  }, [demande]);

  const envoyer = async (telephone: string, operateur: Operateur) => {
    // Asked at the moment of sending, as the answer may have changed since the last render. A
    // reason becomes the message and nothing is sent; without one, the old message is cleared.
    const refus = verifier?.();
    setMessage(refus ?? "");
    if (refus) return;
    const envoiCourant = ++envois.current;
    setEnvoi(true);
    try {
      const creee = await demanderPaiementMomo({ montant, telephone, operateur, parId });
      // Given up while it was on its way.
      if (envoiCourant !== envois.current) return;
      // Retained before it is shown, together with the id the payment will be recorded under, so
      // that a payment resumed after a reload can still use that same id.
      retenirDemande(pour, { demande: creee, documentId });
      setDemande(creee);
    } catch (echec) {
      // A failure that arrives after an abandonment must not replace the warning that `abandonner`
      // has put on screen.
      if (envoiCourant !== envois.current) return;
      setMessage((echec as Error).message);
    }
    // Comes after `setDemande`, so `enAttente` never drops to false between the two. The early
    // returns above skip it on purpose: by then `abandonner` has reset `envoi`, and a newer
    // sending may have set it again.
    setEnvoi(false);
  };

  if (demande) return <AttenteClient demande={demande} {...lecture} onAbandonner={abandonner} />;
  return (
    <FormulaireDemande
      montant={montant}
      config={config}
      message={message}
      envoi={envoi}
      destinataire={destinataire}
      onChange={(saisi) => {
        setDestinataire(saisi);
        setMessage("");
      }}
      onEnvoyer={envoyer}
    />
  );
}

/**
 * Kept by the panel and not by the form, which unmounts during the wait. After a refusal the
 * number and the choice are thus still there for another try.
 */
interface Destinataire {
  /** The phone as it was typed. */
  texte: string;
  /** Chosen by hand, in place of the operator that the number tells. */
  choisi?: Operateur;
}

interface ProprietesFormulaire {
  montant: number;
  config: ConfigMomo;
  message: string;
  envoi: boolean;
  destinataire: Destinataire;
  onChange: (destinataire: Destinataire) => void;
  onEnvoyer: (telephone: string, operateur: Operateur) => void;
}

function FormulaireDemande({
  montant,
  config,
  message,
  envoi,
  destinataire,
  onChange,
  onEnvoyer,
}: ProprietesFormulaire) {
  const { pays } = reglagesCourants();
  const { texte, choisi } = destinataire;
  const operateurs = operateursPays(pays);
  const numero = normaliserTelephone(texte, pays);
  const detecte = numero && operateurDuNumero(numero);
  // A choice made by hand wins over the operator found from the number. A detected operator counts
  // only if it is among those of the country; otherwise none is selected and the button stays
  // disabled.
  const operateur = choisi ?? (detecte && operateurs.includes(detecte) ? detecte : undefined);
  // Set only for "MZ" and while no operator is chosen by hand; it then shows the notice that asks
  // for a transfer and its reference.
  const portefeuille = pays === "MZ" && !choisi && numero && autreOperateurMz(numero);

  // A configuration without a list of operators restricts none of them.
  const relie = (id: Operateur) => !config.operateurs || config.operateurs.includes(id);

  // Typing in the phone field passes an object without `choisi`, so a choice made for the previous
  // number is dropped and detection starts again. Choosing an operator keeps the text.
  return (
    <div data-entree-reservee className="flex flex-col gap-4 bas:gap-2.5">
      <Champ libelle={traduire("Téléphone du client")}>
        <Saisie
          icone={Smartphone}
          type="tel"
          inputMode="tel"
          autoComplete="off"
          maxLength={20}
          placeholder={exempleTelephone(pays)}
          value={texte}
          disabled={envoi}
          onChange={({ target }) => onChange({ texte: target.value })}
          onKeyDown={({ key }) => {
            // Repeats the conditions of the button, since a key press does not go through its
            // disabled state; `!envoi` prevents a second request while the first is being sent.
            if (key === "Enter" && numero && operateur && montant > 0 && !envoi) onEnvoyer(numero, operateur);
          }}
        />
      </Champ>
      <div>
        <div className="mb-1.5 flex min-h-6 flex-wrap items-center justify-between gap-2">
          <span className="text-[13px] font-medium text-encre-2">{traduire("Opérateur")}</span>
          {config.simulation && <Pastille ton="info">{traduire("Simulation : aucun argent réel")}</Pastille>}
        </div>
        <GroupeChoix
          libelle={traduire("Opérateur")}
          options={operateurs.map((id) => ({
            id,
            libelle: relie(id)
              ? LIBELLES_OPERATEURS[id]
              : `${LIBELLES_OPERATEURS[id]} · ${traduire("non relié")}`,
            inactif: envoi || !relie(id),
          }))}
          valeur={operateur}
          onChoisir={(id) => onChange({ texte, choisi: id })}
        />
      </div>
      {portefeuille && (
        <Encart ton="info">
          {traduire(
            "Numéro {portefeuille} : la demande au téléphone ne fonctionne qu’avec M-Pesa. Le client paie par transfert ; saisissez la référence reçue par SMS.",
            { portefeuille },
          )}
        </Encart>
      )}
      {message && <Refus>{message}</Refus>}
      <Bouton
        variante="principal"
        taille="lg"
        icone={message ? RotateCcw : Smartphone}
        chargement={envoi}
        disabled={!numero || !operateur || montant <= 0}
        onClick={() => numero && operateur && onEnvoyer(numero, operateur)}
        className="chiffres w-full"
      >
        {message ? traduire("Renvoyer la demande") : traduire("Envoyer la demande")} ·{" "}
        {formaterMontant(montant)}
      </Bouton>
    </div>
  );
}

interface ProprietesAttente {
  demande: DemandeMomo;
  secondes: number;
  perdue: boolean;
  onAbandonner: () => void;
}

/**
 * Shows the amount and phone of the request itself, not those of the form, as a resumed request
 * may differ from the current bill. "mcx" has its own sentence because the customer confirms in an
 * application, while the others ask for a secret code.
 */
const AttenteClient = ({ demande, secondes, perdue, onAbandonner }: ProprietesAttente) => (
  <div
    role="status"
    className="flex flex-col items-center rounded-xl border border-laiton/30 bg-laiton/5 px-4 py-6 text-center"
  >
    <LoaderCircle className="mb-3 size-8 animate-spin text-laiton" />
    <p className="text-[15px] font-semibold">{traduire("En attente du client")}</p>
    <p className="mt-1 text-[13px] text-encre-2">
      {traduire("Le {numero} doit confirmer", { numero: formaterTelephone(demande.telephone) })}{" "}
      <b className="chiffres text-encre">{formaterMontant(demande.montant)}</b>{" "}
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
