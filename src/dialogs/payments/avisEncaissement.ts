/*
 * Tells the cashier how a payment ended, and closes a settled bill. Partial payments, instalments
 * and an insurer's share only raise a notice. A settled bill goes through `conclureVente`, or
 * `conclureSansPaiement` when nothing was left to pay: both print if the device is set to, notify
 * if `avis` asks for it, and return the result for the caller. The texts combine the payment as it
 * was entered with the outcome of recording it.
 */
import type { Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { lienWhatsAppLibre } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { imprimerTicketVente, ticketVenteTexte } from "@/devices/output/imprimerTicketVente";
import { reglagesMateriel } from "@/devices/output/reglagesMateriel";
import { comptesClients } from "@/domain/customers/comptesClients";
import { estVenteComptoir } from "@/domain/orders/commandes";
import { telephoneCommande } from "@/domain/orders/commandesClients";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import type { Encaissement, Issue, VenteSoldee } from "./enregistrerEncaissement";

/**
 * The outcome of a bill paid in full, the case whose `ticket` and `paiement` the functions below
 * read.
 */
type Soldee = Extract<Issue, { etat: "solde" }>;

/**
 * Shared with the `TropPercu` warning, so that the notice and the dialog use the same words.
 */
export const texteTropPercu = (montant: number): string =>
  traduire("Trop-perçu : {montant}, à rendre au client.", { montant: montantDansPhrase(montant) });

export const annoncerTropPercu = (montant: number): void =>
  notifier(traduire("Mobile Money reçu au-delà du reste à payer"), {
    ton: "erreur",
    detail: texteTropPercu(montant),
  });

/**
 * Here the account of the payment is the insurer's, hence the insurer's name taken from `compte`.
 */
export const annoncerPartAssureur = ({ compte }: Encaissement, { montant, reste }: Issue): void =>
  notifier(traduire("Part de l’assureur enregistrée"), {
    detail: traduire("{assureur} · {montant} · reste à payer par l’assuré : {reste}", {
      assureur: compte?.client.nom ?? "",
      montant: formaterMontant(montant),
      reste: formaterMontant(reste),
    }),
  });

/** `part`: which share of how many, when the bill is paid per person. */
export function annoncerPartiel(
  { moyen }: Encaissement,
  { montant, reste }: Issue,
  part?: { n: number; total: number },
): void {
  // A bill split per person reads "Part 2 sur 4" in place of the means and the amount; what is
  // left to pay follows in both cases.
  const paye = part
    ? traduire("Part {n} sur {total}", part)
    : `${LIBELLES_MODES[moyen.mode]} · ${formaterMontant(montant)}`;
  const suite = traduire("Reste à payer : {montant}", { montant: formaterMontant(reste) });
  notifier(traduire("Paiement partiel enregistré"), { detail: `${paye} · ${suite}` });
}

/** `titre`: what an instalment is for. */
export const annoncerVersement = (
  titre: string,
  { montant, reste }: Pick<Issue, "montant" | "reste">,
): void =>
  notifier(traduire("Versement enregistré"), {
    detail: joindre(
      titre,
      formaterMontant(montant),
      reste > 0 && traduire("reste {montant}", { montant: formaterMontant(reste) }),
    ),
  });

/**
 * Finds the number for sending the receipt, or undefined when nobody on the sale has one.
 */
function telephoneRecu(
  { commandeId, compte, assureur }: Encaissement,
  { fidelite, client }: Ticket,
): string | undefined {
  const donnees = donneesLocales.getState();
  const telephoneDe = (id: string | undefined) =>
    id ? comptesClients(donnees).get(id)?.client.telephone : undefined;
  // The first number found wins: the order's, the account's, the loyalty client's, then that of
  // the client on the ticket. With an insurer the account is skipped, since the receipt would
  // otherwise go to the insurer. `||` also passes over an empty number.
  return (
    telephoneCommande(donnees, commandeId) ||
    (!assureur && compte?.client.telephone) ||
    telephoneDe(fidelite?.clientId) ||
    telephoneDe(client?.id) ||
    undefined
  );
}

/** Where the money went and what the customer gets or owes. */
function detailVente(
  { commandeId, compte, moyen, rendu }: Encaissement,
  { montant: paye, paiement }: Soldee,
): string {
  const montant = formaterMontant(paye);
  if (compte) {
    // `compte.du` is the debt before this payment, negative for a credit. A credit of 10 000 is
    // -10 000; after paying 4 000 it is -6 000, shown as 6 000 remaining. A debt of 2 000 becomes
    // 5 000 after a sale of 3 000.
    const du = compte.du + paye;
    const client = compte.client.nom;
    return paiement.prepaye
      ? traduire("{client} · {montant} · crédit restant {credit}", {
          client,
          montant,
          credit: formaterMontant(-du),
        })
      : traduire("{client} · {montant} · doit désormais {du}", { client, montant, du: formaterMontant(du) });
  }
  const donnees = donneesLocales.getState();
  // Undefined unless cash has to be given back, which also selects the sentences without change
  // below.
  const monnaie = moyen.mode === "especes" && rendu > 0 ? { rendu: formaterMontant(rendu) } : undefined;
  // A counter sale has no table to name, so it gets its own wording.
  if (estVenteComptoir(donnees, commandeId))
    return monnaie
      ? traduire("Vente encaissée · {montant} · rendre {rendu}", { montant, ...monnaie })
      : traduire("Vente encaissée · {montant}", { montant });
  const table = libelleTableCommande(donnees, commandeId);
  return monnaie
    ? traduire("{table} soldée · {montant} · rendre {rendu}", { table, montant, ...monnaie })
    : traduire("{table} soldée · {montant}", { table, montant });
}

function annoncerVente(encaissement: Encaissement, issue: Soldee, telephone: string | undefined): void {
  const { ticket, paiement } = issue;
  const caissier = encaissement.caissier.nom;
  const { fidelite } = ticket;
  // Stays false or undefined when the ticket has no loyalty or earned no points, and the notice
  // then leaves them out.
  const points =
    fidelite &&
    fidelite.gagnes > 0 &&
    traduire("{client} : +{gagnes} points (solde {solde})", {
      client: fidelite.client,
      gagnes: fidelite.gagnes,
      solde: fidelite.solde,
    });
  // Credit is tested first because such a payment has an account too: the other way round, it
  // would be announced as a new debt.
  const titre = paiement.prepaye
    ? traduire("Payé avec le crédit du client")
    : encaissement.compte
      ? traduire("Vente mise sur l'ardoise")
      : traduire("Paiement enregistré");
  const { moyen, rendu } = encaissement;
  // First, where a phone shows the beginning only.
  const monnaie =
    moyen.mode === "especes" &&
    rendu > 0 &&
    traduire("{montant} à rendre", { montant: montantDansPhrase(rendu) });
  notifier(joindre(monnaie, titre), {
    detail: joindre(detailVente(encaissement, issue), points),
    action: {
      libelle: traduire("Imprimer le ticket {numero}", { numero: ticket.numero }),
      // Prints on request, whether or not the device also prints by itself.
      onClick: () => imprimerTicketVente(ticket, caissier),
    },
    lien: {
      libelle: traduire("Envoyer sur WhatsApp"),
      href: lienWhatsAppLibre(telephone, ticketVenteTexte(ticket, caissier)),
    },
  });
}

/** The same for a bill that points, a discount or a package have covered whole: nobody pays anything more. */
export function conclureSansPaiement(
  ticket: Ticket,
  caissier: string,
  { avis }: { avis: boolean },
): VenteSoldee {
  // Printing isn't awaited, so a slow printer holds back neither the notice nor the result.
  if (reglagesMateriel.getState().ticketAuto) void imprimerTicketVente(ticket, caissier, false, true);
  if (avis)
    notifier(traduire("Vente terminée"), { detail: traduire("Ticket {numero}", { numero: ticket.numero }) });
  // No payment was made, so every amount is 0 and no phone number is given.
  return { ticket, montant: 0, recu: 0, rendu: 0 };
}

/** Prints the receipt where the device does so by itself, tells that the bill is paid, and gives what its owner gets. */
export function conclureVente(
  encaissement: Encaissement,
  issue: Soldee,
  { avis }: { avis: boolean },
): VenteSoldee {
  const { moyen, remis, rendu, caissier } = encaissement;
  const { ticket, montant } = issue;
  // Doesn't depend on `avis`: a caller that wants no notice still gets the printed receipt.
  if (reglagesMateriel.getState().ticketAuto) void imprimerTicketVente(ticket, caissier.nom, false, true);
  const telephone = telephoneRecu(encaissement, ticket);
  if (avis) annoncerVente(encaissement, issue, telephone);
  const especes = moyen.mode === "especes";
  // `recu` is never below the amount paid once a sum was entered: for 4 500, a handed sum of 5 000
  // gives 5 000 and one of 4 000 gives 4 500. With no sum entered, or another means than cash, it
  // is 0. The `telephone` key exists only when a number was found.
  return {
    ticket,
    montant,
    recu: especes && remis > 0 ? Math.max(remis, montant) : 0,
    rendu: especes ? rendu : 0,
    ...(telephone && { telephone }),
  };
}
