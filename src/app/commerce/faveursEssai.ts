/** For tests: what a house grants its guests, and what they order, join and pay after that. */

import type { Ressource } from "@/core/data/documents/catalogue";
import type { Commande } from "@/core/data/documents/ventes";
import { tirerId } from "@/core/data/ecrireDocument";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { partDe } from "@/dialogs/approval/FenetreRemise";
import { dossierEnCours } from "@/domain/bookings/commandesAutresModules";
import { sejoursPresents } from "@/domain/bookings/sejoursPresents";
import { compteFidelite, echelonsUtilisables } from "@/domain/offers/fidelite";
import { additionsEnCours } from "@/domain/orders/additionsEnCours";
import { groupeCommandes } from "@/domain/orders/commandes";
import { misesDeCoteOuvertes } from "@/domain/orders/commandesClients";
import { STATION_MINIMUM } from "@/domain/orders/etatsLignes";
import { minimumAddition, produitMinimum } from "@/domain/orders/minimumTable";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { porterSurLaChambre } from "@/writers/bookings/sejours";
import { estReglee, reunirCommandes } from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import { accorderRemise } from "@/writers/orders/remises";
import { CLIENT, type CommerceEssai } from "./commerceEssai";
import type { ventesEssai } from "./ventesEssai";

/**
 * The tip in remercier goes to this person, of whom only the id and the name are filled in; the
 * cast hides the other fields from the compiler.
 */
const SERVEUSE = { _id: "ressource:lea", nom: "Léa" } as Ressource;

/**
 * Gives back gestures without arguments, of which the caller draws one at a time. Each reads the
 * lists again when it is played, so it works on what the device holds at that moment, and does
 * nothing when no bill fits.
 */
export function faveursEssai(
  commerce: CommerceEssai,
  { commander, encaisser, reglerArdoise, mettreDeCote, renoncer }: ReturnType<typeof ventesEssai>,
): readonly (() => Promise<void>)[] {
  const { tirer, parmi, presserEnsemble: presser, lire, qui } = commerce;

  // A bill without anything left to pay is never drawn. Each call draws anew, so two calls may
  // give two bills, or the same one twice.
  const aPayer = (): Commande | undefined =>
    parmi(additionsEnCours(lire()).filter(({ _id }) => totauxCommande(lire(), _id).reste > 0));

  // Shared by remiser and depenserPoints. With points the discount also names the client who
  // spends them; without, `fidelite` stays undefined.
  async function accorder(commandeId: string, part: { montant: number; taux?: number }, points?: number) {
    // Drawn outside the callback: however often the press calls it, the same id is written.
    const id = tirerId("remise");
    const remise = {
      commandeId,
      commandes: groupeCommandes(lire(), commandeId),
      motif: "",
      parId: qui(),
      valideParId: qui(),
      fidelite: points ? { clientId: CLIENT, points } : undefined,
    };
    await presser("remise", () => accorderRemise({ ...remise, ...part }, id));
  }

  async function remiser(): Promise<void> {
    const addition = aPayer();
    // The total is read just before the discount, as its share is taken from it. A draw of 20 asks
    // partDe for 27.
    if (addition) await accorder(addition._id, partDe(totauxCommande(lire(), addition._id), 7 + tirer(60)));
  }

  async function depenserPoints(): Promise<void> {
    const addition = aPayer();
    const { fidelite } = reglagesEtablissement();
    const { reste = 0 } = addition ? totauxCommande(lire(), addition._id) : {};
    // Without a bill, `reste` is 0 and nothing is spent. Otherwise a single step is spent, `seuil`
    // points for `valeur`, even if the balance would allow more.
    if (addition && echelonsUtilisables(compteFidelite(lire(), CLIENT).solde, fidelite, reste))
      await accorder(addition._id, { montant: fidelite.valeur }, fidelite.seuil);
  }

  async function ajouter(): Promise<void> {
    const addition = aPayer();
    if (addition && !(await estReglee(lire(), addition._id))) await commander(addition);
  }

  async function reunir(): Promise<void> {
    // Two separate draws may fall on the same bill, which can't be joined to itself. With one open
    // bill this gesture therefore does nothing.
    const [une, autre] = [aPayer(), aPayer()];
    if (!une || !autre || une === autre) return;
    // Bills that belong to a current dossier are left out, whichever side of the merger they would
    // be on.
    if ([une, autre].some(({ _id }) => dossierEnCours(lire(), _id))) return;
    for (const { _id } of [une, autre]) if (await estReglee(lire(), _id)) return;
    const reunion = { commandeId: une._id, dans: autre._id, detail: "" };
    await presser("fusion", () => reunirCommandes(lire(), reunion, qui()));
  }

  /** What a customer had set aside goes on the room. */
  async function monter(): Promise<void> {
    const sejour = parmi(sejoursPresents(lire()));
    const commandeId = parmi(misesDeCoteOuvertes(lire()))?.c.commandeId;
    if (!sejour || !commandeId) return;
    // Both sides must still be unsettled: the order set aside and the one that the stay already
    // has.
    for (const id of [commandeId, sejour.commandeId]) if (await estReglee(lire(), id)) return;
    await presser("fusion", () => porterSurLaChambre(lire(), commandeId, sejour, qui()));
  }

  async function completer(): Promise<void> {
    const addition = aPayer();
    const { manque = 0, tableId = "" } = addition ? minimumAddition(lire(), addition._id) : {};
    // A bill that reaches its minimum, or no bill at all, gives a `manque` of 0 and stops here. If
    // 1 500 is missing, one line of 1 500 is sent, which brings the bill up to the minimum.
    if (!addition || !manque || (await estReglee(lire(), addition._id))) return;
    const complement = {
      produitId: produitMinimum(tableId),
      nom: "Complément",
      prix: manque,
      qte: 1,
      station: STATION_MINIMUM,
    };
    const ids = { parId: qui(), prefixe: tirerId("ligne") };
    await presser("ligne", () => envoyerLignes({ _id: addition._id, tableId }, [complement], ids));
  }

  const remercier = () =>
    encaisser(aPayer()?._id, 1 + tirer(2), {
      clientFidele: CLIENT,
      pourboire: tirer(2) ? { montant: 100 * (1 + tirer(9)), intervenant: SERVEUSE } : undefined,
    });

  // Repeating a gesture is its weight: remercier holds 3 of the 15 places, reunir one.
  // reglerArdoise is wrapped so that its number is drawn at each play, not once when the list is
  // built.
  return [
    remiser,
    remiser,
    depenserPoints,
    depenserPoints,
    ajouter,
    ajouter,
    reunir,
    monter,
    completer,
    remercier,
    remercier,
    remercier,
    mettreDeCote,
    renoncer,
    () => reglerArdoise(1 + tirer(3)),
  ];
}
