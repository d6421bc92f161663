/*
 * Shows, starts and stops the local server that this PC can run for the establishment. The host is
 * asked for its state at intervals, except during an activation, whose progress comes from the
 * activationSurPlace store instead. CarteServeurLocal chooses between the presentation, the steps
 * of the activation and the details of a running server, and it owns the windows that ask for the
 * code or confirm a stop. The parts below it receive the state and report back through callbacks,
 * which lead to a new read of the host.
 */
import { Power, Server, ShieldCheck } from "lucide-react";
import { useCallback, useEffect, useState } from "react";
import { useStore } from "zustand";
import { journaliserApres } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import {
  aAssocier,
  autoriserPareFeu,
  desactiverServeurLocal,
  type EtatPareFeu,
  type EtatServeurLocal,
  etatServeurLocal,
  messageServeurLocal,
  pareFeuServeurLocal,
  type SanteServeurLocal,
} from "@/devices/hosts/serveurLocal";
import { renoncerServeurLocal, serveurLocalConfie } from "@/devices/hosts/suivreServeurLocal";
import { Bouton } from "@/ui/blocks/Bouton";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { CadreCarte, LigneInfo } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Ton } from "@/ui/theme/classes";
import { activationSurPlace, activerSurCePC, oublierActivation } from "./activationServeurLocal";
import { EtapesServeurLocal } from "./EtapesServeurLocal";
import { FenetreConfirmerCodeGerant } from "./FenetreConfirmerCodeGerant";

/**
 * Sets how late a change on the host can appear on the card when nothing else triggers a read.
 */
const INTERVALLE_LECTURE_MS = 5_000;
/** Name under which Windows asks for the program's access to the network. */
const PROGRAMME = "Mavek Serveur local";

/** What the host says of the local server; a read that fails leaves the last one. */
function useEtatServeurLocal(enActivation: boolean) {
  const [etat, setEtat] = useState<EtatServeurLocal>();
  const [pareFeu, setPareFeu] = useState<EtatPareFeu>();
  // The empty second handler swallows a failed read, so the promise never rejects and the timer
  // can call this without handling errors. The callback is kept stable because the effect below
  // depends on it: a new one at each render would restart the timer each time.
  const lireEtat = useCallback(() => etatServeurLocal().then(setEtat, () => {}), []);
  const lirePareFeu = useCallback(() => pareFeuServeurLocal().then(setPareFeu, () => {}), []);
  // Runs again when an activation begins or ends. At the beginning the cleanup stops the timer and
  // the state is cleared; at the end, by success or failure, reading starts afresh.
  useEffect(() => {
    // What was read before an activation is no longer true after it.
    if (enActivation) return setEtat(undefined);
    // The firewall is read once, after the first state, and not by the timer. Later reads come
    // from lirePareFeu, which the card passes on to the notice about the firewall.
    void lireEtat().then(lirePareFeu);
    const minuterie = setInterval(lireEtat, INTERVALLE_LECTURE_MS);
    return () => clearInterval(minuterie);
  }, [enActivation, lireEtat, lirePareFeu]);
  return { etat, pareFeu, lireEtat, lirePareFeu };
}

/**
 * The server's own answer comes first: when it is there, the only question left is whether it
 * serves this establishment. Without an answer, the process is either waiting to be started again,
 * with the seconds left, or still starting.
 */
function situation({ local, processus, relanceDans = 0 }: EtatServeurLocal): { texte: string; ton: Ton } {
  if (local)
    return aAssocier(local)
      ? { texte: traduire("Non associé"), ton: "alerte" }
      : { texte: traduire("Actif"), ton: "succes" };
  return processus === "relance"
    ? { texte: traduire("Relance dans {n} s", { n: relanceDans }), ton: "alerte" }
    : { texte: traduire("Démarrage…"), ton: "info" };
}

/** Makes this Windows PC the establishment's local server, and looks after it. */
export function CarteServeurLocal() {
  // The progress lives in a store outside the card, so it survives a change of screen while the
  // activation goes on.
  const { deroule, erreur } = useStore(activationSurPlace);
  // A failed activation no longer counts as running: reading the host resumes, while the steps
  // stay on show with the error below them until the user retries or closes.
  const enActivation = !!deroule && !deroule.echec;
  const { etat, pareFeu, lireEtat, lirePareFeu } = useEtatServeurLocal(enActivation);
  const [codeDemande, setCodeDemande] = useState(false);
  const [arretDemande, setArretDemande] = useState(false);
  // While an activation runs, the server is not treated as active even if a last state says so,
  // which keeps the details and the stop button away.
  const actif = !!etat?.actif && !enActivation;

  // The window closes first and the activation is not awaited: its steps and its error reach the
  // card through the store.
  const activer = (code: string) => {
    setCodeDemande(false);
    void activerSurCePC(code);
  };
  // The active flag implies that a state has been read, so situation never receives undefined.
  const statut = actif ? situation(etat) : undefined;
  // The same window for the code serves the first activation, a retry after an error and the
  // association of a server that is already running.
  const demanderCode = () => setCodeDemande(true);
  // The body is left out until there is a state or an activation to show, and the header then
  // drops its lower border. The presentation needs a state that says inactive, so it does not
  // flash up before the first read.
  return (
    <CadreCarte>
      <EnteteCarte
        icone={Server}
        titre={traduire("Serveur local de l’établissement")}
        sousTitre={traduire(
          "Ce PC relie les appareils de la salle entre eux, même quand Internet est coupé.",
        )}
        actions={
          statut && (
            <Pastille ton={statut.ton} point>
              {statut.texte}
            </Pastille>
          )
        }
        className={etat || deroule ? undefined : "border-b-0"}
      />
      {(etat || deroule) && (
        <div className="flex flex-col items-start gap-4 p-4">
          {etat && !etat.actif && !deroule && <Presentation onActiver={demanderCode} />}
          {deroule && <EtapesServeurLocal deroule={deroule} />}
          {erreur && (
            <Encart ton="danger" role="alert" className="self-stretch">
              {erreur}
              <div className="mt-3 flex flex-wrap gap-2">
                <Bouton onClick={demanderCode}>{traduire("Réessayer")}</Bouton>
                <Bouton variante="fantome" onClick={oublierActivation}>
                  {traduire("Fermer")}
                </Bouton>
              </div>
            </Encart>
          )}
          {actif && (
            <ServeurActif
              etat={etat}
              pareFeu={pareFeu}
              onAssocier={demanderCode}
              onPareFeu={lirePareFeu}
              onDesactiver={() => setArretDemande(true)}
            />
          )}
        </div>
      )}
      {codeDemande && (
        <FenetreConfirmerCodeGerant onConfirme={activer} onAnnule={() => setCodeDemande(false)} />
      )}
      {arretDemande && <FenetreDesactivation onFermer={() => setArretDemande(false)} onFini={lireEtat} />}
    </CadreCarte>
  );
}

/**
 * Shown only while the server is inactive; its button asks for the code and does not start
 * anything by itself.
 */
const Presentation = ({ onActiver }: { onActiver: () => void }) => (
  <>
    <p className="max-w-2xl text-petit leading-5 text-encre-2">
      {traduire(
        "Caisse, tablettes des serveurs, bar et cuisine continuent de s’échanger les commandes par le Wi-Fi ; au retour d’Internet, tout part vers la plateforme. Ce PC doit rester allumé pendant le service.",
      )}
    </p>
    <Bouton variante="principal" icone={Server} onClick={onActiver}>
      {traduire("Faire de ce PC le serveur local")}
    </Bouton>
  </>
);

/**
 * The card keeps the state and the windows, so this part only displays what it is given and
 * reports the clicks.
 */
interface ProprietesActif {
  etat: EtatServeurLocal;
  pareFeu: EtatPareFeu | undefined;
  onAssocier: () => void;
  /** The firewall may have changed. */
  onPareFeu: () => void;
  onDesactiver: () => void;
}

function ServeurActif({ etat, pareFeu, onAssocier, onPareFeu, onDesactiver }: ProprietesActif) {
  // The host's error is shown only while the server gives no answer of its own. Once it answers,
  // its own state matters more than what the host last complained of.
  const { local, erreur } = etat;
  // The notices do not exclude each other: a server can be both revoked and tied to another
  // establishment, and then both are shown. The text on association depends on whether the server
  // is paired elsewhere or not paired at all.
  return (
    <div className="flex w-full flex-col items-start gap-3 *:[.encart]:self-stretch">
      {serveurLocalConfie() && (
        <Encart>
          {traduire(
            "Confié à ce PC depuis l’espace en ligne : il s’installe, redémarre et se met à jour seul.",
          )}
        </Encart>
      )}
      {erreur && !local && <Encart ton="alerte">{messageServeurLocal(erreur)}</Encart>}
      {local?.revoque && (
        <Encart ton="danger">
          {traduire(
            "Ce serveur local a été révoqué dans l’espace en ligne : les appareils ne l’utilisent plus.",
          )}
        </Encart>
      )}
      {local && aAssocier(local) && (
        <Encart ton="alerte">
          {local.appaire
            ? traduire("Ce serveur local sert « {nom} », pas cet établissement.", {
                nom: local.etablissement?.nom ?? "",
              })
            : traduire("Le serveur local n’est associé à aucun établissement.")}
          <Bouton onClick={onAssocier} className="mt-3 flex">
            {traduire("Associer à cet établissement")}
          </Bouton>
        </Encart>
      )}
      <AvisPareFeu pareFeu={pareFeu} onRegle={onPareFeu} />
      {local && <DetailsServeurLocal etat={etat} local={local} />}
      <p className="text-xs leading-4.5 text-encre-3">
        {traduire(
          "Fenêtre fermée, Mavek POS reste dans la zone de notification (à côté de l’horloge) : le serveur local continue de tourner.",
        )}
      </p>
      <Bouton variante="danger" icone={Power} onClick={onDesactiver}>
        {traduire("Désactiver")}
      </Bouton>
    </div>
  );
}

function AvisPareFeu({ pareFeu, onRegle }: { pareFeu: EtatPareFeu | undefined; onRegle: () => void }) {
  // Declared before the early returns, because React needs the same hooks in the same order at
  // each render, whatever the state of the firewall.
  const [occupe, setOccupe] = useState(false);
  // Here Windows has yet to ask its question, so the user gets the answer to give rather than a
  // button.
  if (pareFeu?.etat === "a-confirmer")
    return (
      <Encart>
        {traduire(
          "Quand Windows demande l’accès au réseau pour « {programme} », répondez « Autoriser l’accès ».",
          { programme: PROGRAMME },
        )}
      </Encart>
    );
  // Nothing is shown before the first read or for any other state; from here on the firewall is
  // known to block.
  if (pareFeu?.etat !== "bloque") return null;
  const autoriser = async () => {
    setOccupe(true);
    try {
      await autoriserPareFeu();
      notifier(traduire("Pare-feu de Windows réglé"), {
        detail: traduire("Les appareils de la salle peuvent joindre ce PC."),
      });
    } catch (erreur) {
      // The error ends here as a notification, so the two lines after this block run after a
      // failure as well.
      notifier(traduire("Pare-feu de Windows"), { ton: "erreur", detail: messageServeurLocal(erreur) });
    }
    setOccupe(false);
    // The firewall is read again even after a failure. The notice goes away when that read no
    // longer says blocked, not because the call succeeded.
    onRegle();
  };
  return (
    <Encart ton="alerte">
      {traduire("Le pare-feu de Windows empêche les autres appareils de joindre ce PC.")}{" "}
      {pareFeu.reseauPublic && traduire("Le Wi-Fi de ce PC est déclaré « public » dans Windows.")}
      <Bouton icone={ShieldCheck} chargement={occupe} onClick={autoriser} className="mt-3 flex">
        {traduire("Autoriser dans le pare-feu")}
      </Bouton>
    </Encart>
  );
}

/**
 * Keyed by the state of the link that the server reports. A state without a colour keeps that of
 * the surrounding text.
 */
const LIAISONS_PLATEFORME: Readonly<Record<string, { libelle: string; couleur?: string }>> = {
  connecte: { libelle: traduire("Reliée à la plateforme"), couleur: "text-succes" },
  "hors-ligne": { libelle: traduire("Sans Internet : les appareils passent par ce PC") },
  demarrage: { libelle: traduire("Connexion à la plateforme…") },
  erreur: { libelle: traduire("Erreur de liaison avec la plateforme"), couleur: "text-danger" },
  arrete: { libelle: traduire("Liaison arrêtée") },
  "non-appaire": { libelle: traduire("Non associé") },
};

function DetailsServeurLocal({ etat, local }: { etat: EtatServeurLocal; local: SanteServeurLocal }) {
  const { etablissement, postes, plateforme, adresses = [], version } = local;
  // A state that the table does not know is shown by its raw name, and a missing one as a dash, so
  // a server that reports a new state still gets a readable line.
  const { libelle, couleur } = LIAISONS_PLATEFORME[plateforme?.liaison ?? ""] ?? {
    libelle: plateforme?.liaison ?? "—",
  };
  // Without figures for the devices, both counts show as zero.
  const { reconnus = 0, connectesRecemment = 0 } = postes ?? {};
  // The establishment's line is left out when the server has none. For the version, the server's
  // own answer is preferred to the one given by the host, and a dash is shown if both are empty.
  return (
    <dl className="w-full max-w-2xl divide-y divide-trait">
      {etablissement && <LigneInfo libelle={traduire("Établissement")} valeur={etablissement.nom} />}
      <LigneInfo
        libelle={traduire("Appareils")}
        valeur={[
          traduirePluriel(reconnus, "{n} reconnu", "{n} reconnus"),
          traduirePluriel(connectesRecemment, "{n} connecté récemment", "{n} connectés récemment"),
        ].join(" · ")}
      />
      <LigneInfo
        libelle={traduire("Plateforme")}
        valeur={
          <>
            <span className={couleur}>{libelle}</span>
            {plateforme?.derniereActivite && (
              <span className="block text-xs font-normal text-encre-3">
                {traduire("Dernier échange à {heure}", { heure: formaterHeure(plateforme.derniereActivite) })}
              </span>
            )}
          </>
        }
      />
      <LigneInfo
        libelle={traduire("Adresses sur le Wi-Fi")}
        valeur={
          adresses.length
            ? adresses.map((adresse) => (
                <span key={adresse} className="block font-mono text-xs leading-5 select-text">
                  {adresse}
                </span>
              ))
            : "—"
        }
      />
      <LigneInfo
        libelle={traduire("Démarrage avec Windows")}
        valeur={etat.demarrageWindows ? traduire("Oui") : traduire("Non")}
      />
      <LigneInfo libelle={traduire("Version")} valeur={version || etat.version || "—"} />
    </dl>
  );
}

async function desactiverSurCePC(): Promise<void> {
  // Read before the stop, so that the steps after it follow what held when the user confirmed.
  const confie = serveurLocalConfie();
  // A failure here leaves the function at once: the server is not given up and nothing is written
  // to the journal.
  await desactiverServeurLocal();
  // A server that was activated on the spot ends here; giving up and the journal entry concern one
  // entrusted to this PC from online.
  if (!confie) return;
  // A failure to give up is ignored, because the server has already stopped and the rest should
  // still be done.
  await renoncerServeurLocal().catch(() => {});
  // Taken straight from the store, as this function runs outside any component. Without a
  // signed-in user there is nobody to name, and no entry is made.
  const { utilisateur } = sessionUtilisateur.getState();
  if (utilisateur)
    await journaliserApres(utilisateur._id, "serveur_local.arret", traduire("Désactivé sur place"));
}

function FenetreDesactivation({ onFermer, onFini }: { onFermer: () => void; onFini: () => void }) {
  const [occupe, setOccupe] = useState(false);
  const desactiver = async () => {
    setOccupe(true);
    try {
      await desactiverSurCePC();
      // Clears the steps of an earlier activation. If they stayed in the store, the card would go
      // on showing them in place of the offer to activate again.
      oublierActivation();
      notifier(traduire("Serveur local désactivé"), {
        detail: traduire("Les appareils passent par la plateforme quand Internet le permet."),
      });
      // On success the window closes with its button still busy, so a second click cannot start
      // another stop.
      onFermer();
    } catch (erreur) {
      notifier(traduire("Désactivation impossible"), { ton: "erreur", detail: messageServeurLocal(erreur) });
      // After a failure the window stays open, and the button is freed for another try.
      setOccupe(false);
    }
    // Reads the state at once after a success or a failure, rather than leaving the card on the
    // old one until the timer's next turn, up to five seconds later.
    onFini();
  };
  return (
    <Fenetre
      danger
      icone={Power}
      titre={traduire("Désactiver le serveur local ?")}
      description={traduire("Les appareils passeront par la plateforme quand Internet le permet.")}
      onFermer={onFermer}
      pied={
        <>
          <BoutonQuitter onClick={onFermer} />
          <Bouton variante="destructif" chargement={occupe} onClick={desactiver}>
            {traduire("Désactiver")}
          </Bouton>
        </>
      }
    >
      <p className="text-encre-2">
        {traduire("Ses données restent sur ce PC : il se réactive en un instant, même sans Internet.")}
      </p>
    </Fenetre>
  );
}
