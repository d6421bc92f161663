/** For tests: a workshop and a games hall that three devices run, often without each other. */

import { cleId } from "@/core/data/documents/commun";
import { tirerId } from "@/core/data/ecrireDocument";
import { quantitesParLigne, sommeDe } from "@/core/data/listes";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { lignesCommande } from "@/domain/orders/partCommande";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { comptesTravail } from "@/domain/workshop/comptesTravail";
import { seancesJeux } from "@/domain/workshop/jeux";
import { suitesTravail } from "@/domain/workshop/suiviTravail";
import { factureSeance, vendDuTemps } from "@/domain/workshop/tarifsJeux";
import { passeEnCaisse, travauxEtat, travauxPresents } from "@/domain/workshop/travaux";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { demarrerSeance, terminerSansFacturer, terminerSeance } from "@/writers/workshop/seances";
import {
  creerTravail,
  etapeTravail,
  modifierTravail,
  ouvrirVenteTravail,
  rendreSansTravail,
} from "@/writers/workshop/travaux";
import { type CommerceEssai, CREME, SOIN } from "./commerceEssai";
import type { ventesEssai } from "./ventesEssai";

/**
 * Passed as it is to the writers, while its hourly rate goes to `factureSeance`: both ways to end
 * a game bill from this one constant.
 */
const JEU = { _id: "ressource:billard", nom: "Billard", tarifTemps: { heure: 3_000 } };

/**
 * Payments and abandoned sales go through the gestures of `ventesEssai`; the rest is written here
 * through `presser`.
 */
export function atelierEssai(
  commerce: CommerceEssai,
  { encaisser, abandonner }: ReturnType<typeof ventesEssai>,
) {
  const { tirer, parmi, presser, lire, qui, rayon } = commerce;
  /** An object leaves once, and nobody pays twice for a game, whatever the other devices still believe. */
  const partis = new Set<string>();
  const presents = () => travauxPresents(lire()).filter(({ _id }) => !partis.has(_id));
  // Reads the job again by its id. The one picked at the start of a gesture is out of date once a
  // payment or another write has been awaited.
  const actuel = (id: string) => travauxEtat(lire()).find(({ _id }) => _id === id)!;
  // One or two lines: a draw of 1 in the slice drops the labour and leaves the treatment alone. As
  // the treatment may cost 0, a quote can be worth nothing, a case that `verser` skips.
  const devis = () =>
    [
      { nom: "Main-d’œuvre", prix: 4_000 + 500 * tirer(7), qte: 1 },
      { produitId: SOIN, nom: "Soin", prix: tirer(4) ? 3_500 : 0, qte: 1 + tirer(2) },
    ].slice(tirer(2));

  async function deposer(): Promise<void> {
    const champs = { client: { nom: "Inès" }, objet: "Robe", probleme: "Retouche", lignes: devis() };
    const id = tirerId("travail");
    await presser("travail", () => creerTravail({ ...champs, numero: "OT" }, qui(), id));
  }

  // Moves a job to one of the steps that may follow, except "retire": leaving belongs to
  // `remettre`, which settles the bill first and notes the departure in `partis`.
  async function avancer(): Promise<void> {
    const travail = parmi(presents());
    const etape = travail && parmi(suitesTravail(travail.statut, true).filter((une) => une !== "retire"));
    if (etape) await presser("travail_etape", () => etapeTravail(travail, etape, qui()));
  }

  // Replaces the quote as long as the job is not settled. Both states go to the writer, the new
  // one differing by its lines only.
  async function chiffrer(): Promise<void> {
    const avant = parmi(presents());
    if (!avant || comptesTravail(lire(), avant).regle) return;
    const apres = { ...avant, lignes: devis() };
    await presser("travail_modif", () => modifierTravail(avant._id, { avant, apres }, qui()));
  }

  // Takes a payment before the object is handed over. The sale that `ouvrirVenteTravail` returns
  // is the one `encaisser` works on.
  async function verser(): Promise<void> {
    const travail = parmi(presents());
    if (!travail?.total || comptesTravail(lire(), travail).regle) return;
    await encaisser(await presser("travail_etape", () => ouvrirVenteTravail(travail, qui())), 2);
  }

  // An object leaves in one of three ways: given back without work when it is neither done nor
  // settled, paid and closed first when it still has to pass the till, or simply handed over.
  async function remettre(travail = parmi(presents())): Promise<void> {
    if (!travail) return;
    const { _id, fait, commandeId } = travail;
    const { regle } = comptesTravail(lire(), travail);
    // Called late, possibly by `abandonner` once the sale is given up, so it looks up the job at
    // that moment.
    const rendre = () => rendreSansTravail(actuel(_id), { parId: qui() });
    if (!fait && !regle) {
      if (commandeId) await abandonner(commandeId, { reference: "OT", rendu: tirer(2) === 0, apres: rendre });
      else await presser("travail_etape", rendre);
      // Returns without an entry in `partis`: an object that is still listed afterwards can be
      // picked again by a later call.
      return;
    }
    if (!regle && passeEnCaisse(lire(), travail)) {
      const vente = await presser("travail_etape", () => ouvrirVenteTravail(travail, qui()));
      if (!vente) return;
      // One payment may cover only a part, so up to nine are made, with the remainder read again
      // before each.
      for (let essai = 0; essai < 9 && totauxCommande(lire(), vente).reste > 0; essai++)
        await encaisser(vente);
      // Still owing after that, the object stays, and a later call goes on with what is left.
      if (totauxCommande(lire(), vente).reste > 0) return;
      await presser("cloture", () => cloturerAvecTicket(lire(), vente, qui()));
    }
    // Noted before the write is awaited, so `presents` stops offering the object at once.
    partis.add(_id);
    await presser("travail_etape", () => etapeTravail(actuel(_id), "retire", qui()));
  }

  const parties = () => seancesJeux(lire()).filter(({ fin }) => !fin);

  // The session and its sale share one key, which lets a package be paid in advance as `commande:`
  // plus that key, without reading the session back.
  async function jouer(): Promise<void> {
    const id = cleId(tirerId("seance"));
    const forfait = tirer(2) ? { minutes: 10, prix: 500 } : undefined;
    await presser("seance", () => demarrerSeance({ jeu: JEU, forfait }, qui(), id));
    if (forfait && tirer(2)) await encaisser(`commande:${id}`);
  }

  async function arreter(seance = parmi(parties())): Promise<void> {
    if (!seance) return;
    const facture = factureSeance(seance, () => JEU.tarifTemps, Date.now(), fuseauEtablissement());
    await presser("seance_etape", () => terminerSeance(seance, JEU, facture, qui()));
    // The game has ended in any case. It is not collected if it already was or was offered, nor
    // when the draw is 0; in that last case nothing is noted in `partis`.
    if (partis.has(seance._id) || !tirer(3)) return;
    partis.add(seance._id);
    await encaisser(seance.commandeId);
  }

  // Ends a game without billing it, then closes its sale. A game already paid, collected or
  // offered is left alone.
  async function offrir(): Promise<void> {
    const seance = parmi(parties());
    if (!seance || partis.has(seance._id) || totauxCommande(lire(), seance.commandeId).paye) return;
    const { _id, commandeId } = seance;
    const facture = factureSeance(seance, () => JEU.tarifTemps, Date.now(), fuseauEtablissement());
    // Only the lines that sell time are handed over; whatever else the sale holds is not part of
    // the gift.
    const lignes = lignesCommande(lire(), commandeId).filter(vendDuTemps);
    const motif = parmi(["Offerte par la maison", "Démarrée par erreur"])!;
    const fin = { seance, jeu: JEU, facture, lignes, motif, valideParId: qui() };
    partis.add(_id);
    await presser("seance_etape", () => terminerSansFacturer(fin, qui()));
    await presser("cloture", () => cloturerAvecTicket(lire(), commandeId, qui()));
  }

  // Repeated entries weigh the choice: `avancer` holds 3 of the 11 places. The wrapper drops
  // arguments, because one passed by a caller would replace the random pick that `remettre` and
  // `arreter` have as default.
  return {
    gestes: [
      deposer,
      deposer,
      avancer,
      avancer,
      avancer,
      chiffrer,
      verser,
      remettre,
      jouer,
      arreter,
      offrir,
    ].map((geste) => () => geste()),
    /** Everything is collected, and nobody plays any more. */
    async liberer(): Promise<void> {
      // A drawer may hold too little to give a deposit back: it is kept then.
      for (let essai = 0; essai < 99 && presents().length; essai++) await remettre();
      // Handed over as the power went, which left only this to press.
      for (const travail of travauxPresents(lire()))
        await presser("travail_etape", () => etapeTravail(travail, "retire", qui()));
      for (const seance of parties()) await arreter(seance);
      const rendus = quantitesParLigne(lire().retours.flatMap(({ lignes }) => lignes));
      const poses = travauxEtat(lire())
        .flatMap(({ commandeId = "" }) => lignesActives(lire(), commandeId))
        .filter(({ produitId }) => produitId === SOIN);
      // The shelf is set from the whole history, since no gesture here enters the cream it uses.
      // Lines of 2 and 1 treatments, with 1 of the first given back, make (1 - 2) + (0 - 1) = -2.
      rayon.set(
        CREME,
        sommeDe(poses, ({ _id, qte }) => (rendus.get(_id) ?? 0) - qte),
      );
    },
  };
}
