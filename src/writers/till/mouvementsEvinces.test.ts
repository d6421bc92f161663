/*
 * Has two tills pay the same expense while they are out of touch, then lets each file the cash-out
 * that replication set aside. Each till keeps its list of movements from before the meeting and
 * compares it with the one after; a last replication spreads what was filed again. Both drawers
 * must end up lighter, and the request paid.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test } from "vitest";
import { ouvrirAppareil, repliquerAppareils, viderAppareils } from "@/core/data/appareilEssai";
import type { MouvementCaisse, Session } from "@/core/data/documents/caisse";
import { charger, donneesLocales } from "@/core/data/magasin";
import { depensesValideesAPayer, etatsDemandesAchat } from "@/domain/purchasing/demandesAchat";
import { bilanSession } from "@/domain/till/bilanSession";
import { creerDemandeAchat, deciderDemandeAchat, payerDepenseDemandee } from "../purchasing/demandesAchat";
import { ouvrirSession } from "./caisse";
import { classerMouvementsEvinces } from "./mouvementsEvinces";

const AWA = "utilisateur:awa";
const CAISSES = ["caisse", "terrasse"] as const;

afterEach(viderAppareils);

async function magasin() {
  await charger();
  return donneesLocales.getState();
}

test("an expense that two tills out of touch have both paid leaves both drawers", async () => {
  ouvrirAppareil("caisse");
  const _id = "demande_achat:gaz";
  await creerDemandeAchat({ nature: "depense", montant: 3_000, motif: "Gaz" }, AWA, _id);
  await deciderDemandeAchat({ _id }, "validee", AWA);
  // Both tills need the approved request before they part, or the second would have nothing to
  // pay.
  await repliquerAppareils();

  const avant = new Map<string, readonly MouvementCaisse[]>();
  for (const caisse of CAISSES) {
    ouvrirAppareil(caisse);
    await ouvrirSession(caisse, 10_000, {}, `session:${caisse}`);
    const [depense] = depensesValideesAPayer(etatsDemandesAchat(await magasin()));
    if (depense) await payerDepenseDemandee(depense, `session:${caisse}`, AWA, "Joël");
    // Taken before the tills meet: a movement that replication removes can only be noticed against
    // this list.
    avant.set(caisse, (await magasin()).mouvementsCaisse);
  }
  await repliquerAppareils();
  for (const caisse of CAISSES) {
    ouvrirAppareil(caisse);
    await classerMouvementsEvinces(avant.get(caisse) ?? [], (await magasin()).mouvementsCaisse);
  }
  await repliquerAppareils();
  const donnees = await magasin();
  const attendues = (session: Session) => bilanSession(donnees, session).attendues;
  // Each drawer opened with 10 000 and paid 3 000, so 7 000 is expected in both.
  expect(donnees.sessions.map(attendues)).toEqual([7_000, 7_000]);
  expect(etatsDemandesAchat(donnees)).toMatchObject([{ statut: "payee" }]);
});
