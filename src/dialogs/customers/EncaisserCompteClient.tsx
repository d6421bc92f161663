/*
 * Sets up the payment window for money that a client brings outside a sale. The kind of money is
 * worked out once from the props, then picks the texts, the suggested amount, the rules of refusal
 * and the final notice. Once the money is received, ecrireReglement records it and
 * annoncerReglement tells about it, in that order, since the second needs what the first returns.
 * A balance above zero is owed by the client, one below zero is their credit.
 */
import type { ModeEncaissement, ModePaiement } from "@/core/data/documents/commun";
import { relireDonnees } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { sommesRondes, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { FenetrePaiement } from "@/dialogs/payments/FenetrePaiement";
import type { CompteClient } from "@/domain/customers/comptesClients";
import { modesPaiementActifs } from "@/domain/payments/modesPaiement";
import {
  annoncerReglement,
  ecrireReglement,
  messageArdoiseDue,
  type NatureReglement,
  refusMontantReglement,
} from "./encaisserReglement";

interface Proprietes {
  compte: CompteClient;
  /** Loads the client's prepaid card. */
  prepaiement?: boolean;
  /** Takes the deposit that a reservation asks for. */
  acompte?: { reservationId: string; montant: number };
  onFermer: () => void;
}

interface Textes {
  titre: string;
  libelleMontant: string;
  choix: { libelle: string; valeur: number }[];
}

/**
 * Narrows the type for the list of means and leaves the tab out of it: a debt cannot be settled
 * with more debt.
 */
const estEncaissement = (mode: ModePaiement): mode is ModeEncaissement => mode !== "ardoise";

/**
 * Reads du for a tab only, and acompte for a deposit only. The switch has no default, so a kind
 * added to NatureReglement without its case fails the type check.
 */
function textes(nature: NatureReglement, du: number, acompte = 0): Textes {
  switch (nature) {
    case "acompte":
      return {
        titre: traduire("Acompte de la réservation"),
        libelleMontant: traduire("Acompte versé"),
        choix: [{ libelle: traduire("Acompte demandé"), valeur: acompte }],
      };
    case "prepaiement":
      return {
        titre: traduire("Charger la carte prépayée"),
        libelleMontant: traduire("Montant chargé"),
        choix: sommesRondes(5_000, 10_000, 20_000, 50_000).map((valeur) => ({
          libelle: formaterMontant(valeur),
          valeur,
        })),
      };
    case "ardoise":
      // The half is rounded up to stay a whole amount: for 5 001 due it offers 2 501, which leaves
      // 2 500.
      return {
        titre: traduire("Encaisser un règlement"),
        libelleMontant: traduire("Montant réglé"),
        choix: [
          { libelle: traduire("Totalité"), valeur: du },
          { libelle: "½", valeur: Math.ceil(du / 2) },
        ],
      };
  }
}

/**
 * Takes the account as it is, not the floored amount that the component uses, because a credit
 * shows only as a negative balance: -3 000 reads as 3 000 of credit.
 */
function sousTitre({ client: { nom }, du }: CompteClient, nature: NatureReglement): string {
  if (nature === "ardoise") return traduire("{nom} doit {montant}", { nom, montant: formaterMontant(du) });
  return du < 0 ? traduire("{nom} a {montant} à son crédit", { nom, montant: formaterMontant(-du) }) : nom;
}

/** Money that a client brings outside a sale: a tab settled, a prepaid card loaded, a deposit. */
export function EncaisserCompteClient({ compte, prepaiement, acompte, onFermer }: Proprietes) {
  // A deposit wins when both props are given; with neither, the money settles the tab.
  const nature = acompte ? "acompte" : prepaiement ? "prepaiement" : "ardoise";
  const { tresorerie } = useReglagesCourants();
  // A client in credit owes nothing: -2 000 becomes 0, so the amounts offered for a tab are not
  // negative.
  const du = Math.max(0, compte.du);
  // Without as const, nature would widen to string and no longer fit ArgentClient.
  const argentDe = { compte, nature, reservationId: acompte?.reservationId } as const;
  // A client who owes money is blocked from loading a card or leaving a deposit before any amount
  // is typed. The function given as refuser applies the same rule to the amount, along with its
  // limits.
  return (
    <FenetrePaiement
      {...textes(nature, du, acompte?.montant)}
      description={sousTitre(compte, nature)}
      // A deposit paid by phone while the application was closed still belongs to its reservation.
      pour={acompte?.reservationId ?? compte.client._id}
      droit="clients.gerer"
      type="reglement"
      moyens={modesPaiementActifs(tresorerie)
        .filter(estEncaissement)
        .map((mode) => ({ id: mode, mode, actif: true }))}
      libelleMoyens={traduire("Mode de règlement")}
      telephone={compte.client.telephone}
      montant={acompte?.montant ?? (nature === "ardoise" ? du : undefined)}
      refuser={(montant) => refusMontantReglement({ compte, nature, montant })}
      bloque={nature !== "ardoise" && du > 0 ? messageArdoiseDue(compte) : undefined}
      sansCaisse={
        nature === "ardoise"
          ? traduire("Ouvrez votre caisse avant d'encaisser le règlement d'une ardoise.")
          : traduire("Ouvrez votre caisse avant d’encaisser cet argent.")
      }
      onRecu={async (argent) => {
        // Throws when the settlement is refused or the write fails, and then neither the reload
        // nor the notice runs.
        const reglement = await ecrireReglement(argentDe, argent);
        // Its reservation must not ask for the deposit again.
        if (acompte) await relireDonnees();
        annoncerReglement(argentDe, reglement);
      }}
      onFermer={onFermer}
    />
  );
}
