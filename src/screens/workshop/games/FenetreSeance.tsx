/*
 * Shows a running session in a side panel: its clock and amount, its rate, and the actions open to
 * the user. An outer component watches for the end of the session and closes the panel, while an
 * inner one draws it as long as the session runs. Pausing is written from here; ending, changing
 * game and ending without billing are handed to other windows through `ouvrir`. "Terminer" passes
 * the server time of the press along, which freezes the amount for the end window.
 */
import { ArrowLeftRight, CircleOff, Pause, Play, ShoppingBasket, Square } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { useNavigate } from "react-router";
import { aDroit, niveauDroit } from "@/core/access/droits";
import { relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur, useMaintenant } from "@/core/device/horloge";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { libelleDuree } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { routeEncaissement } from "@/domain/orders/routesSalle";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import {
  enPause,
  formatChrono,
  type SeanceJeu,
  seancesEnCours,
  seancesJeux,
  tempsJoue,
} from "@/domain/workshop/jeux";
import { decrireTarifTemps, tarifActuel } from "@/domain/workshop/tarifsJeux";
import { Bouton } from "@/ui/blocks/Bouton";
import { LigneInfo } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { GrandChiffre } from "@/ui/blocks/Montant";
import { useEcriture } from "@/ui/forms/useEcriture";
import { iconeJeu } from "@/ui/theme/icones";
import { suspendreSeance } from "@/writers/workshop/seances";
import type { SuiteJeux } from "./fenetres";
import { useFacture, useSeance } from "./useSeance";

type Proprietes = { seanceId: string } & SuiteJeux;

/** A game under way, and what can happen to it. It goes with its end, here or elsewhere. */
export function FenetreSeance(proprietes: Proprietes) {
  // Kept apart from the panel so that the end of the session can unmount the content, its clock
  // included, without skipping hooks in the middle of a component.
  const { seanceId, onFermer } = proprietes;
  const finie = !!useSeance(seanceId).seance.fin;
  // Holds the callback of the first render. The effect can then depend on `finie` alone, and a
  // parent passing a new function at each render does not make it run again.
  const fermer = useRef(onFermer);
  // Closing changes the state of the parent, which must not happen during a render, hence the
  // effect. It also covers a session that was already over when the panel opened.
  useEffect(() => {
    if (finie) fermer.current();
  }, [finie]);
  // Draws nothing between the end of the session and the moment the parent removes the window.
  return finie ? null : <SeanceEnCours {...proprietes} />;
}

/**
 * Assumes a session that has not ended; FenetreSeance sees to it.
 */
function SeanceEnCours({ seanceId, onFermer, ouvrir }: Proprietes) {
  const donnees = useListes();
  const { modules, monnaie } = useReglagesCourants();
  const naviguer = useNavigate();
  const { seance, jeu } = useSeance(seanceId);
  const { occupe, ecrire } = useEcriture();
  // One key per pause or resume. It survives a failed write, so that the retry repeats the same
  // step, and is replaced after a successful one.
  const [cle, setCle] = useState(nouvelId);
  const { role } = utilisateurCourant();
  // Other sessions open on the same game, which can happen when two devices start one at about the
  // same time. They bring up a warning with a button to reach each of them.
  const autres = (seancesEnCours(seancesJeux(donnees)).get(jeu._id) ?? []).filter(
    ({ _id }) => _id !== seanceId,
  );
  // Decides both the label of the button and the step that a press writes, so the two cannot
  // disagree.
  const suspendue = enPause(seance);
  // Once something is paid, "Terminer sans facturer" disappears from the panel. The window behind
  // that button makes the same check before validating, as a payment may arrive in between.
  const { net, paye } = totauxCommande(donnees, seance.commandeId);
  // Adding items takes two things: the shop module switched on and a role that may take orders.
  // The button then leaves this screen for the bill of the session.
  const consomme = modules.includes("epicerie") && aDroit(role, "commande.prendre");

  const suspendre = () =>
    ecrire(async () => {
      const etape = suspendue ? "reprise" : "pause";
      await suspendreSeance(seanceId, { etape, jeu }, utilisateurCourant()._id, cle);
      // Renewed before the reread, on purpose. The write has gone through by now, so even if the
      // reread fails the next press counts as a new step and not as a repeat of this one.
      setCle(nouvelId());
      await relireDonnees();
    });

  return (
    <Fenetre
      forme="panneau"
      titre={jeu.nom}
      description={joindre(seance.client, traduire("Depuis {heure}", { heure: formaterHeure(seance.debut) }))}
      icone={iconeJeu(jeu.nom)}
      onFermer={onFermer}
      pied={
        <Bouton
          variante="principal"
          taille="lg"
          icone={Square}
          className="w-full"
          onClick={() => ouvrir({ genre: "fin", seanceId, instant: maintenantServeur() })}
        >
          {traduire("Terminer")}
        </Bouton>
      }
    >
      <div className="flex flex-col gap-5">
        {autres.length > 0 && (
          <Encart ton="danger">
            {traduire(
              "Une autre partie est ouverte sur ce jeu : terminez sans facturer celle qui est de trop.",
            )}
            <span className="mt-2 flex flex-wrap gap-2">
              {autres.map(({ _id, debut, client }) => (
                <Bouton key={_id} taille="sm" onClick={() => ouvrir({ genre: "seance", seanceId: _id })}>
                  {joindre(formaterHeure(debut), client)}
                </Bouton>
              ))}
            </span>
          </Encart>
        )}
        <Chrono seance={seance} />
        <div className="grid grid-cols-2 gap-2">
          <Bouton icone={suspendue ? Play : Pause} chargement={occupe} onClick={suspendre}>
            {suspendue ? traduire("Reprendre") : traduire("Pause")}
          </Bouton>
          <Bouton icone={ArrowLeftRight} onClick={() => ouvrir({ genre: "changement", seanceId })}>
            {traduire("Changer de jeu")}
          </Bouton>
          {consomme && (
            <Bouton
              icone={ShoppingBasket}
              className="col-span-2"
              onClick={() => naviguer(routeEncaissement(seance.commandeId))}
            >
              {traduire("Ajouter des consommations")}
            </Bouton>
          )}
        </div>
        <dl className="divide-y divide-trait">
          <LigneInfo
            libelle={traduire("Tarif")}
            valeur={decrireTarifTemps(tarifActuel(seance, jeu.tarifTemps), monnaie)}
          />
          {seance.forfait && (
            <LigneInfo
              libelle={traduire("Durée vendue d’avance")}
              valeur={joindre(libelleDuree(seance.forfait.minutes), formaterMontant(seance.forfait.prix))}
            />
          )}
          {net > 0 && <LigneInfo libelle={traduire("Déjà sur l’addition")} valeur={formaterMontant(net)} />}
          {paye > 0 && <LigneInfo libelle={traduire("Déjà payé")} valeur={formaterMontant(paye)} />}
        </dl>
        {!paye && niveauDroit(role, "ligne.annuler") && (
          <Bouton
            variante="fantome"
            icone={CircleOff}
            className="self-start"
            onClick={() => ouvrir({ genre: "offrir", seanceId })}
          >
            {traduire("Terminer sans facturer")}
          </Bouton>
        )}
      </div>
    </Fenetre>
  );
}

/**
 * A component of its own because of its clock: the tick of each second redraws these two figures
 * and not the whole panel with its lists and totals.
 */
function Chrono({ seance }: { seance: SeanceJeu }) {
  const maintenant = useMaintenant(1_000);
  // The amount follows the billed minutes, which the rate may make different from the time played.
  // That is why the two are shown side by side.
  const { montant, facturees } = useFacture()(seance, maintenant);
  return (
    <div className="grid grid-cols-2 gap-3 rounded-xl bg-surface-2 p-4">
      <div>
        <GrandChiffre taille="3xl" valeur={formatChrono(tempsJoue(seance, maintenant))} />
        <span className="text-xs text-encre-3">
          {enPause(seance) ? traduire("En pause") : traduire("Temps joué")}
        </span>
      </div>
      <div>
        <GrandChiffre taille="3xl" valeur={formaterMontant(montant)} />
        <span className="text-xs text-encre-3">
          {traduire("{duree} facturées", { duree: libelleDuree(facturees) })}
        </span>
      </div>
    </div>
  );
}
