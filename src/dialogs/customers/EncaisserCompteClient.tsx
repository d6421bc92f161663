import { Check, LockKeyhole } from "lucide-react";
import { useRef, useState } from "react";
import { useStore } from "zustand";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { ModeEncaissement, ModePaiement } from "@/core/data/documents/commun";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { sommesRondes, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { ChoixMoyenPaiement } from "@/dialogs/payment/ChoixMoyenPaiement";
import { type DemandeMomo, demandeRetenue, retenirDemande } from "@/dialogs/payment/demandeMomo";
import { demandePossible } from "@/dialogs/payment/formulaireEncaissement";
import { PanneauDemandeMomo } from "@/dialogs/payment/PanneauDemandeMomo";
import { useConfigMomo } from "@/dialogs/payment/useConfigMomo";
import { ChoixOperateurTransfert } from "@/dialogs/till/ChoixOperateurTransfert";
import type { CompteClient } from "@/domain/customers/comptesClients";
import { REFERENCES_MODES } from "@/domain/payments/libellesModes";
import { modesPaiementActifs } from "@/domain/payments/modesPaiement";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart, EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Onglets } from "@/ui/blocks/Onglets";
import { Refus } from "@/ui/blocks/Refus";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides, Saisie } from "@/ui/forms/Saisie";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import {
  annoncerReglement,
  ecrireReglement,
  messageArdoiseDue,
  type NatureReglement,
  refusMontantReglement,
  refusReglement,
  type SaisieReglement,
} from "./encaisserReglement";

interface Proprietes {
  compte: CompteClient;
  /** Loads the client's prepaid card. */
  prepaiement?: boolean;
  /** Takes the deposit that a reservation asks for. */
  acompte?: { reservationId: string; montant: number };
  onFermer: () => void;
}

const estEncaissement = (mode: ModePaiement): mode is ModeEncaissement => mode !== "ardoise";

function titreDe(nature: NatureReglement): string {
  if (nature === "acompte") return traduire("Acompte de la réservation");
  return nature === "prepaiement"
    ? traduire("Charger la carte prépayée")
    : traduire("Encaisser un règlement");
}

/** Money that a client brings outside a sale: a tab settled, a prepaid card loaded, a deposit. */
export function EncaisserCompteClient(proprietes: Proprietes) {
  const { prepaiement, acompte, onFermer } = proprietes;
  const nature = acompte ? "acompte" : prepaiement ? "prepaiement" : "ardoise";
  const utilisateur = useStore(sessionUtilisateur, (session) => session.utilisateur);
  const ouverte = useStore(donneesLocales, (donnees) =>
    utilisateur ? sessionOuverte(donnees, utilisateur._id) : undefined,
  );
  // A till closed meanwhile doesn't take away the form of a payment under way.
  const [session, setSession] = useState(ouverte);
  if (ouverte && ouverte !== session) setSession(ouverte);
  if (utilisateur && session)
    return <Formulaire {...proprietes} nature={nature} caissier={utilisateur} session={session} />;
  return (
    <Fenetre titre={titreDe(nature)} onFermer={onFermer}>
      <EtatVide
        icone={LockKeyhole}
        titre={traduire("Votre caisse est fermée")}
        description={
          nature === "ardoise"
            ? traduire("Ouvrez votre caisse avant d'encaisser le règlement d'une ardoise.")
            : traduire("Ouvrez votre caisse avant d’encaisser cet argent.")
        }
        action={
          <LienBouton to="/caisse" variante="principal">
            {traduire("Ouvrir ma caisse")}
          </LienBouton>
        }
      />
    </Fenetre>
  );
}

interface ProprietesFormulaire extends Proprietes {
  nature: NatureReglement;
  caissier: Utilisateur;
  session: Session;
}

function Formulaire({ compte, acompte, nature, caissier, session, onFermer }: ProprietesFormulaire) {
  const { client, du } = compte;
  const { tresorerie } = useReglagesCourants();
  // A deposit paid by phone while the application was closed still belongs to its reservation.
  const pour = acompte?.reservationId ?? client._id;
  const [retenue] = useState(() => demandeRetenue(pour));
  const [id] = useState(() => retenue?.documentId ?? `reglement:${nouvelId()}`);
  const [mode, setMode] = useState<ModeEncaissement>(retenue ? "momo" : "especes");
  const [montant, setMontant] = useState(() => {
    if (acompte) return String(acompte.montant);
    return nature === "ardoise" ? String(Math.max(0, du)) : "";
  });
  const [reference, setReference] = useState("");
  const [operateur, setOperateur] = useState<"mtn" | "orange">();
  const [voie, setVoie] = useState<"demande" | "reference">("demande");
  const config = useConfigMomo();
  const [enAttente, setEnAttente] = useState(!!retenue);
  const [payee, setPayee] = useState<DemandeMomo>();
  const [erreur, setErreur] = useState("");
  const [occupe, setOccupe] = useState(false);
  const enCours = useRef(false);
  const abandon = useRef<(() => void) | undefined>(undefined);

  const bloque = nature !== "ardoise" && du > 0;
  const aDemande = mode === "momo" && demandePossible({ mode }, config);
  const panneau = !payee && (enAttente || (aDemande && voie === "demande" && !bloque));
  // The money is on its way, or received: nothing of it can change any more.
  const engage = enAttente || !!payee;
  const saisie: SaisieReglement = {
    compte,
    caissier,
    session,
    nature,
    mode,
    reference,
    operateur,
    montant: Number(montant) || 0,
    reservationId: acompte?.reservationId,
  };

  const encaisser = async (demande = payee) => {
    if (enCours.current) return;
    // A first try that looked failed may have been stored all the same.
    const deja = indexerParId(donneesLocales.getState().reglements).get(id);
    const refus = demande || deja ? undefined : refusReglement(saisie);
    setErreur(refus ?? "");
    if (refus) return;
    enCours.current = true;
    setOccupe(true);
    try {
      const reglement = deja ?? (await ecrireReglement(saisie, id, demande));
      if (demande) retenirDemande(pour, undefined);
      // Its reservation must not ask for the deposit again.
      if (acompte) await relireDonnees();
      annoncerReglement(saisie, reglement);
      onFermer();
    } catch (echec) {
      setPayee(demande);
      setErreur((echec as Error).message);
      setOccupe(false);
      enCours.current = false;
    }
  };

  const changerMontant = (valeur: string) => {
    setMontant(valeur);
    setErreur("");
  };
  const modes = modesPaiementActifs(tresorerie).filter(estEncaissement);
  const aEncaisser = payee?.montant ?? saisie.montant;

  return (
    <Fenetre
      titre={titreDe(nature)}
      description={sousTitre(compte, nature)}
      taille="lg"
      retenue={occupe || enAttente}
      onFermer={() => {
        if (!occupe) (abandon.current ?? onFermer)();
      }}
      pied={
        !panneau && (
          <Bouton
            variante="principal"
            taille="lg"
            icone={Check}
            chargement={occupe}
            disabled={aEncaisser <= 0 || (bloque && !payee)}
            onClick={({ detail }) => detail <= 1 && encaisser()}
            className="chiffres w-full"
          >
            {traduire("Encaisser")} · {formaterMontant(aEncaisser)}
          </Bouton>
        )
      }
    >
      <div className="flex flex-col gap-4">
        {bloque && <Encart ton="alerte">{messageArdoiseDue(compte)}</Encart>}
        {!engage && (
          <>
            <ChoixMoyenPaiement
              libelle={traduire("Mode de règlement")}
              moyens={modes.map((un) => ({ id: un, mode: un, actif: true }))}
              valeur={mode}
              onChange={(choisi) => {
                setMode(choisi as ModeEncaissement);
                setErreur("");
              }}
            />
            <ChampMontant
              nature={nature}
              du={Math.max(0, du)}
              acompte={acompte?.montant}
              valeur={montant}
              onChange={changerMontant}
            />
            {aDemande && !bloque && (
              <Onglets
                valeur={voie}
                onChange={setVoie}
                options={[
                  { id: "demande", libelle: traduire("Demande au client") },
                  { id: "reference", libelle: traduire("Référence reçue") },
                ]}
                className="w-full"
              />
            )}
            {mode !== "especes" && !panneau && !bloque && (
              <>
                <Champ libelle={REFERENCES_MODES[mode].libelle}>
                  <Saisie
                    value={reference}
                    maxLength={60}
                    placeholder={REFERENCES_MODES[mode].exemple}
                    autoComplete="off"
                    onChange={({ target }) => {
                      setReference(target.value);
                      setErreur("");
                    }}
                  />
                </Champ>
                {mode === "momo" && <ChoixOperateurTransfert valeur={operateur} onChange={setOperateur} />}
              </>
            )}
          </>
        )}
        {panneau && (
          <PanneauDemandeMomo
            montant={saisie.montant}
            parId={caissier._id}
            config={config}
            pour={pour}
            documentId={id}
            verifier={() => refusMontantReglement(saisie)}
            onConfirme={(demande) => void encaisser(demande)}
            onAttente={(attend, abandonner) => {
              abandon.current = attend ? abandonner : undefined;
              setEnAttente(attend);
            }}
          />
        )}
        <Refus>{erreur}</Refus>
      </div>
    </Fenetre>
  );
}

function sousTitre({ client: { nom }, du }: CompteClient, nature: NatureReglement): string {
  if (nature === "ardoise") return traduire("{nom} doit {montant}", { nom, montant: formaterMontant(du) });
  return du < 0 ? traduire("{nom} a {montant} à son crédit", { nom, montant: formaterMontant(-du) }) : nom;
}

interface ProprietesMontant {
  nature: NatureReglement;
  du: number;
  /** Asked for by a reservation. */
  acompte?: number;
  valeur: string;
  onChange: (valeur: string) => void;
}

function ChampMontant({ nature, du, acompte = 0, valeur, onChange }: ProprietesMontant) {
  const libelle = {
    ardoise: traduire("Montant réglé"),
    prepaiement: traduire("Montant chargé"),
    acompte: traduire("Acompte versé"),
  }[nature];
  const choix = {
    ardoise: [
      { libelle: traduire("Totalité"), valeur: du },
      { libelle: "½", valeur: Math.ceil(du / 2) },
    ],
    prepaiement: sommesRondes(5_000, 10_000, 20_000, 50_000).map((montant) => ({
      libelle: formaterMontant(montant),
      valeur: montant,
    })),
    acompte: [{ libelle: traduire("Acompte demandé"), valeur: acompte }],
  }[nature];
  return (
    <div>
      <Champ libelle={libelle}>
        <SaisieMontant grand valeur={valeur} onChange={onChange} />
      </Champ>
      <ChoixRapides
        options={choix.filter((propose) => propose.valeur > 0)}
        actif={Number(valeur) || 0}
        onChoisir={(montant) => onChange(String(montant))}
        className="mt-2"
      />
    </div>
  );
}
