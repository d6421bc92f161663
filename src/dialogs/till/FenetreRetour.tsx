/*
 * Takes back articles of a ticket and settles them in cash, Mobile Money, card or a credit note.
 * One form holds the quantities, the serial numbers, the mode and the client, and the reason
 * window shares it. At each render `retourPossible` says what can still come back and
 * `chiffrerRetour` prices the current choice. On approval the store is read again for the check
 * and for the write, then the result is announced with a button to print it. Scanned codes and the
 * rows of the list feed the same two records in the form.
 */
import { Banknote, CreditCard, ScanBarcode, Smartphone, Undo2, WalletCards } from "lucide-react";
import { useRef, useState } from "react";
import { useStore } from "zustand";
import { nomUtilisateur } from "@/core/access/roles";
import { useUtilisateur } from "@/core/access/session";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Retour, Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId, sommeMontants } from "@/core/data/listes";
import { refusAttente } from "@/core/data/retour";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { enFrancais, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { joindre } from "@/core/settings/textes";
import { bipLecteur } from "@/devices/output/reglagesMateriel";
import { FenetreMotif, type SaisieMotivee } from "@/dialogs/approval/FenetreMotif";
import { codesDuProduit } from "@/domain/catalogue/codesBarres";
import { comptesClients } from "@/domain/customers/comptesClients";
import { consommationRetour, ticketQuiCompte } from "@/domain/orders/retours";
import { normaliserSerie } from "@/domain/stock/series";
import { Encart } from "@/ui/blocks/Encart";
import { Montant } from "@/ui/blocks/Montant";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { useCodesLus } from "@/ui/forms/lecteurCodesBarres";
import { Saisie } from "@/ui/forms/Saisie";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { AvisCaisse } from "./AvecCaisse";
import { ChoixOperateurTransfert } from "./ChoixOperateurTransfert";
import {
  chiffrerRetour,
  clientArdoise,
  enregistrerRetourTicket,
  quantiteRendue,
  type RetourPossible,
  refusRetour,
  retourPossible,
  type SaisieRetour,
} from "./enregistrerRetourTicket";
import { imprimerRetour } from "./imprimerRetour";
import { LigneRendue } from "./LigneRendue";

/**
 * Quantities given by the caller are only the starting values; the form owns them afterwards.
 */
interface Proprietes {
  ticket: Ticket;
  /** Chosen at first, by line. */
  quantites?: SaisieRetour["quantites"];
  onFermer: () => void;
}

/** Takes back articles of a paid ticket, for money or for a credit note. */
export function FenetreRetour({ ticket: choisi, quantites = {}, onFermer }: Proprietes) {
  const utilisateur = useUtilisateur();
  const donnees = useListes();
  // The ticket passed in is looked up among the current tickets, and everything below works on the
  // result, not on the prop.
  const ticket = ticketQuiCompte(donnees.tickets, choisi);
  // Joined with `SaisieMotivee` because the same form is handed to `FenetreMotif`.
  const formulaire = useFormulaire<SaisieRetour & SaisieMotivee>({
    depart: () => {
      // A client found by `clientArdoise` makes the credit note the first mode. Otherwise it is
      // cash, but the loyalty client of the ticket is still filled in, ready if the mode is
      // changed. An empty string selects the prompt to choose a client.
      const client = clientArdoise(donnees, ticket);
      return {
        quantites,
        series: {},
        mode: client ? "avoir" : "especes",
        clientId: client ?? ticket.fidelite?.clientId ?? "",
        remettreEnStock: true,
      };
    },
  });
  const saisie = useValeurs(formulaire, (valeurs) => valeurs);
  // The calculation, the check and the write all receive this id, so they speak of the same
  // return.
  const id = `retour:${formulaire.cle()}` as const;
  // Placed after the hooks, which React needs in the same order at each render. The functions
  // below rely on the user being present.
  if (!utilisateur) return null;

  const { changer } = formulaire;
  // The lines that can be returned, what already came back and the funds are settled first; the
  // amounts are then worked out from them and from the current choice.
  const possible = retourPossible(donnees, ticket, id);
  // `montant` goes to the reason window, while the large figure at the bottom is `auClient`. The
  // insurers' part is added up and shown on its own line.
  const { montant, assureurs, auClient } = chiffrerRetour(possible, saisie);
  const avoir = saisie.mode === "avoir";
  // Asked with the quantities sold, not the ones chosen, so the stock switch does not come and go
  // while the user is choosing.
  const rendMarchandise =
    consommationRetour(
      possible.retournables.map(({ ligne, vendue }) => ({ ligne, qte: vendue })),
      possible.lignes,
    ).length > 0;

  // Called by the reason window with the approver. The store is read at that moment, since the
  // approval may take a while. An error in the write leaves the window open, without any
  // announcement.
  const enregistrer = async (motif: string, valideParId: IdPersonne) => {
    const { retour, points } = await enregistrerRetourTicket(donneesLocales.getState(), ticket, saisie, {
      id,
      motif,
      parId: utilisateur._id,
      valideParId,
    });
    annoncer(retour, points, utilisateur.nom);
    onFermer();
  };

  // The check runs `refusAttente` first, with the creation time of the ticket, and goes on to the
  // rules of the return only if that gives no refusal. The warning about the till concerns money
  // to hand back: it is left out for a credit note or when nothing is due to the client.
  return (
    <FenetreMotif
      titre={traduire("Retour sur le ticket {numero}", { numero: ticket.numero })}
      icone={Undo2}
      accord="retour.effectuer"
      montant={montant}
      motifs={[
        enFrancais("Article défectueux"),
        enFrancais("Erreur de vente"),
        enFrancais("Client a changé d’avis"),
        enFrancais("Échange"),
      ]}
      formulaire={formulaire}
      verifier={() =>
        refusAttente(ticket.creeLe) ??
        refusRetour(donneesLocales.getState(), ticket, saisie, { parId: utilisateur._id, id })
      }
      onValide={enregistrer}
      onFermer={onFermer}
    >
      <ArticlesRendus possible={possible} saisie={saisie} onChange={changer} />
      <div>
        <p className="intitule">{traduire("Rendre au client")}</p>
        <GroupeChoix<Retour["mode"]>
          libelle={traduire("Rendre au client")}
          valeur={saisie.mode}
          onChoisir={(mode) => changer({ mode })}
          options={[
            { id: "especes", libelle: LIBELLES_MODES.especes, icone: Banknote },
            { id: "momo", libelle: LIBELLES_MODES.momo, icone: Smartphone },
            { id: "carte", libelle: LIBELLES_MODES.carte, icone: CreditCard },
            { id: "avoir", libelle: traduire("Avoir"), icone: WalletCards },
          ]}
        />
      </div>
      {saisie.mode === "momo" && (
        <ChoixOperateurTransfert valeur={saisie.operateur} onChange={(operateur) => changer({ operateur })} />
      )}
      {!avoir && auClient > 0 && (
        <AvisCaisse>{traduire("Ouvrez votre caisse pour rembourser, ou faites un avoir.")}</AvisCaisse>
      )}
      {avoir && (
        <ClientAvoir
          valeur={saisie.clientId}
          sauf={possible.fonds.assureurs}
          onChange={(clientId) => changer({ clientId })}
        />
      )}
      {rendMarchandise && (
        <InterrupteurAide
          titre={traduire("Remettre en stock")}
          aide={traduire(
            "Décochez pour un article abîmé : il reste sorti du stock, sans autre perte à déclarer.",
          )}
          actif={saisie.remettreEnStock}
          onChange={(remettreEnStock) => changer({ remettreEnStock })}
        />
      )}
      <div className="rounded-xl bg-surface-2 px-4 py-3">
        <p className="flex items-baseline justify-between gap-3">
          <span className="text-encre-2">{avoir ? traduire("Avoir") : traduire("À rendre au client")}</span>
          <output className="text-3xl leading-8 font-bold">
            <Montant valeur={auClient} />
          </output>
        </p>
        {assureurs.length > 0 && (
          <p className="mt-1 flex justify-between gap-3 text-petit text-encre-2">
            <span>{traduire("Part de l’assureur")}</span>
            <Montant valeur={sommeMontants(assureurs)} />
          </p>
        )}
      </div>
    </FenetreMotif>
  );
}

/** The names are read from the store as it is then: the return may have been completed by a second try. */
function annoncer(
  retour: Retour,
  { repris, rendus }: Awaited<ReturnType<typeof enregistrerRetourTicket>>["points"],
  caissier: string,
): void {
  const donnees = donneesLocales.getState();
  // Stays empty for a return without a client; the credit note button and the detail then go
  // without a name.
  const client = retour.clientId && comptesClients(donnees).get(retour.clientId)?.client.nom;
  const validePar = retour.valideParId && nomUtilisateur(donnees, retour.valideParId);
  // A return worth 0 is announced as recorded, not refunded. The credit note has its own title,
  // whatever its amount.
  const remboursement = retour.montant ? traduire("Retour remboursé") : traduire("Retour enregistré");
  notifier(retour.mode === "avoir" ? traduire("Avoir enregistré") : remboursement, {
    detail: joindre(
      retour.numero,
      retour.montant > 0 && formaterMontant(retour.montant),
      client,
      repris > 0 && traduirePluriel(repris, "−{n} point de fidélité", "−{n} points de fidélité"),
      rendus > 0 && traduirePluriel(rendus, "+{n} point de fidélité", "+{n} points de fidélité"),
    ),
    action: {
      libelle: traduire("Imprimer l’avoir"),
      // Prints with the names found when the notification was made, even if it is pressed later.
      onClick: () => imprimerRetour(retour, { caissier, client, validePar }),
    },
  });
}

interface ProprietesArticles {
  possible: RetourPossible;
  saisie: SaisieRetour;
  /**
   * Takes only the fields that change, so each chooser below can send one record without knowing
   * the rest of the form.
   */
  onChange: (champs: Partial<SaisieRetour>) => void;
}

/**
 * The list of articles to take back, with a reader for codes. Ordinary lines are counted by
 * quantity, and lines with serial numbers by the devices picked. A scan and a typed number both
 * end in `lire`; the rows call the two choosers directly.
 */
function ArticlesRendus({ possible, saisie, onChange }: ProprietesArticles) {
  const { retournables, rendus } = possible;
  const produits = useStore(donneesLocales, (donnees) => donnees.produits);
  // What is being typed is kept apart from the form: it becomes part of the return only once
  // `lire` accepts it.
  const [numero, setNumero] = useState("");
  const [erreur, setErreur] = useState("");
  const liste = useRef<HTMLDivElement>(null);

  // Replaces the list of one line and copies the others; without the copy, choosing on a second
  // line would drop the first.
  const choisirSeries = (ligneId: string, numeros: readonly string[]) =>
    onChange({ series: { ...saisie.series, [ligneId]: numeros } });

  // Sets the quantity and does not add to it; the caller works out the new figure.
  const choisirQuantite = (ligneId: string, qte: number) =>
    onChange({ quantites: { ...saisie.quantites, [ligneId]: qte } });

  /** One more piece of what has this barcode, or the device of this number. */
  const lire = (code: string) => {
    // Serial numbers are compared in this normalised form on both sides, whereas barcodes are
    // compared with the code merely trimmed.
    const cherche = normaliserSerie(code);
    // A code with nothing left after normalising is ignored, without a sound or a message.
    if (!cherche) return;
    const parId = indexerParId(produits);
    // Lines with serial numbers are left out: a barcode names the product, and here the exact
    // device has to be known.
    const piece = retournables.find(({ ligne }) => {
      const produit = parId.get(ligne.produitId);
      return !ligne.series?.length && produit && codesDuProduit(produit).includes(code.trim());
    });
    // Searched in all the numbers sold on the ticket, including those already returned, so that
    // the two refusals below can be told apart.
    const trouvee = retournables.find(({ ligne }) =>
      ligne.series?.some((serie) => normaliserSerie(serie.numero) === cherche),
    );
    // Sounds before the outcome is handled, under the same conditions: fine for an article, or for
    // a device of this ticket that has not come back yet.
    bipLecteur(piece || (!!trouvee && !rendus.has(cherche)) ? "ok" : "erreur");
    if (piece) {
      setErreur("");
      // One more per scan, up to what can still come back. With 3 possible and 2 chosen, a scan
      // gives 3, and another one leaves it at 3.
      return choisirQuantite(piece.ligne._id, Math.min(piece.possible, quantiteRendue(piece, saisie) + 1));
    }
    // `rendus` is looked up with the normalised number. A device already returned gets its own
    // message, and the number stays in the field so it can be corrected.
    if (!trouvee || rendus.has(cherche))
      return setErreur(
        rendus.has(cherche)
          ? traduire("{numero} a déjà été rendu.", { numero: cherche })
          : traduire("{numero} n’a pas été vendu sur ce ticket : retour refusé.", { numero: cherche }),
      );
    const choisis = saisie.series[trouvee.ligne._id] ?? [];
    // The set keeps a device read twice from counting twice: with A chosen, reading A leaves A
    // alone and reading B gives A and B.
    choisirSeries(trouvee.ligne._id, [...new Set([...choisis, cherche])]);
    // Emptied for the next device, so several can be entered in a row.
    setNumero("");
    setErreur("");
  };
  // Has to stay above the early return below, as a hook. The ref marks the list as the place these
  // codes belong to, and is filled once the list is drawn.
  useCodesLus(lire, liste);

  if (!retournables.length)
    return <Encart ton="info">{traduire("Ce ticket n’a pas d’article à rendre.")}</Encart>;
  // The field for a number appears only if at least one line was sold with serial numbers; the
  // rows are drawn in either case.
  return (
    <div ref={liste} className="flex flex-col gap-3">
      {retournables.some(({ ligne }) => ligne.series?.length) && (
        <Saisie
          icone={ScanBarcode}
          autoFocus
          data-code-barres=""
          maxLength={40}
          aria-label={traduire("IMEI ou numéro de l’appareil rendu")}
          placeholder={traduire("Scannez l’IMEI ou le numéro de l’appareil rendu")}
          value={numero}
          onChange={({ target }) => {
            setNumero(target.value);
            // A message about the former number would be misleading as soon as the text changes.
            setErreur("");
          }}
          onKeyDown={(evenement) => {
            if (evenement.key !== "Enter") return;
            // Enter in a text field would otherwise submit the form around it; here it must only
            // read the number.
            evenement.preventDefault();
            lire(numero);
          }}
        />
      )}
      {erreur && (
        <p role="alert" className="-mt-1.5 text-xs text-danger">
          {erreur}
        </p>
      )}
      <ul className="divide-y divide-trait rounded-xl border border-trait">
        {retournables.map((retournable) => (
          <LigneRendue
            key={retournable.ligne._id}
            retournable={retournable}
            saisie={saisie}
            rendus={rendus}
            onQuantite={(qte) => choisirQuantite(retournable.ligne._id, qte)}
            onSeries={(numeros) => choisirSeries(retournable.ligne._id, numeros)}
          />
        ))}
      </ul>
    </div>
  );
}

interface ProprietesClient {
  /**
   * Id of the chosen client, or an empty string while none is chosen.
   */
  valeur: string;
  /** Insurers of the bill: their part comes back to them by itself. */
  sauf: ReadonlySet<string>;
  onChange: (clientId: string) => void;
}

/**
 * Chooses whose account receives the credit note. The accounts come from the store, limited to
 * active clients who are not insurers of the bill, and each name carries its balance to help tell
 * what the credit will do.
 */
function ClientAvoir({ valeur, sauf, onChange }: ProprietesClient) {
  const comptes = useStore(donneesLocales, comptesClients);
  // The sign of `du` tells the side: 2 000 reads as owed, -2 000 as a credit of 2 000, and 0 adds
  // nothing after the name. The amount is made positive because the word already says the
  // direction.
  const solde = (du: number) => {
    const montant = formaterMontant(Math.abs(du));
    if (du > 0) return ` · ${traduire("doit {montant}", { montant })}`;
    return du < 0 ? ` · ${traduire("crédit {montant}", { montant })}` : "";
  };
  return (
    <div>
      <ListeDeroulante
        aria-label={traduire("Client qui reçoit l’avoir")}
        value={valeur}
        onChange={({ target }) => onChange(target.value)}
      >
        <option value="">{traduire("Choisir le client…")}</option>
        {[...comptes.values()]
          .filter(({ client }) => client.actif && !sauf.has(client._id))
          .map(({ client, du }) => (
            <option key={client._id} value={client._id}>
              {client.nom}
              {solde(du)}
            </option>
          ))}
      </ListeDeroulante>
      <p className="mt-1.5 text-xs leading-4.5 text-encre-3">
        {traduire(
          "L’avoir réduit ce que doit le client, ou lui laisse un crédit pour ses prochains achats (paiement « Ardoise »).",
        )}
      </p>
    </div>
  );
}
