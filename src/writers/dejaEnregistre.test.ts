import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { reprendreCle } from "@/core/data/clesSaisies";
import type { Operation } from "@/core/data/ecrireDocument";
import { nouvelId } from "@/core/data/ecrireDocument";
import { lire } from "./baseEssai";
import { creerEmporter } from "./orders/commandes";
import { enregistrerFactureFournisseur, reglerFournisseur } from "./purchasing/comptesFournisseurs";
import { enregistrerReception } from "./purchasing/receptions";
import { enregistrerInventaire, ouvrirBalle } from "./stock/inventaires";
import { importerReception } from "./stock/mouvements";
import { enregistrerRetours } from "./till/caisse";
import { demarrerSeance } from "./workshop/seances";

appareilNeuf();

const AWA = "utilisateur:awa" as const;
const FOURNISSEUR = "Dépôt Ndokoti";
const sacs = (quantite: number) => [{ articleId: "article:ciment", quantite, cout: 5_000 }];
const tiroir = (sessionId: string) => ({ sessionId, valideParId: AWA });

type Ecriture = (valeur: number, cle: string, essai: number) => Promise<unknown>;

const ACTES: Record<string, [type: Operation["type"], ecrire: Ecriture]> = {
  "a delivery": [
    "mouvement",
    (n, cle) => enregistrerReception({ lignes: sacs(n), fournisseur: FOURNISSEUR }, [], AWA, cle),
  ],
  "the pieces of a model": [
    "mouvement",
    (n, cle) => importerReception(sacs(n), { instant: "2027-01-02T10:00:00.000Z", cle }, AWA),
  ],
  "a count": [
    "inventaire",
    (compte, cle, theorique) =>
      enregistrerInventaire(
        { lignes: [{ articleId: "article:ciment", compte, theorique, cout: 5_000 }] },
        AWA,
        `inventaire:${cle}`,
      ),
  ],
  "a supplier's invoice": [
    "facture_fournisseur",
    (montant, cle) =>
      enregistrerFactureFournisseur({ fournisseur: FOURNISSEUR, montant, date: "2027-01-02" }, AWA, cle),
  ],
  "cash for a supplier": [
    "reglement_fournisseur",
    (montant, cle, essai) =>
      reglerFournisseur(
        { fournisseur: FOURNISSEUR, montant, mode: "especes" },
        AWA,
        tiroir(`session:${essai}`),
        cle,
      ),
  ],
  "a delivery fee": [
    "emporter",
    (frais, cle, essai) =>
      creerEmporter({ mode: "livraison", numero: `00${essai}`, client: { nom: "Awa" } }, frais, AWA, cle),
  ],
  "a game": [
    "seance",
    (minutes, cle) =>
      demarrerSeance(
        { jeu: { _id: "ressource:billard", nom: "Billard" }, forfait: { minutes, prix: 1_000 } },
        AWA,
        cle,
      ),
  ],
  "what a client brings back": [
    "retour",
    (montant, cle, essai) =>
      enregistrerRetours(
        [
          {
            _id: `retour:${cle}`,
            ticketId: "ticket:1",
            ticketNumero: "1",
            commandeId: "commande:1",
            lignes: [],
            montant,
            mode: "especes",
            motif: "Échange",
            parId: AWA,
            sessionId: `session:${essai}`,
          },
        ],
        [],
      ),
  ],
  "a bale": [
    "balle",
    (cout, cle, essai) =>
      ouvrirBalle(
        { numero: `B-${essai}`, nom: "Robes", categorieId: "categorie:robes", cout },
        AWA,
        `balle:${cle}`,
      ),
  ],
};

test.each(Object.entries(ACTES))(
  "after a power cut, %s is found by the same press again, and never swallows what was typed next",
  async (_, [type, ecrire]) => {
    const cle = reprendreCle(nouvelId());
    await ecrire(10, cle, 1);
    await ecrire(10, cle, 2);
    expect(await lire(type)).toHaveLength(1);
    await expect(ecrire(7, cle, 3)).rejects.toThrow("Déjà enregistré : ");
    expect(await lire(type)).toHaveLength(1);
    await ecrire(7, nouvelId(), 4);
    expect(await lire(type)).toHaveLength(2);
  },
);
