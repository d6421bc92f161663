/*
 * Shows one quote in a full-size panel: its state, what can be done with it, its articles and
 * totals, its delivery notes and its history. The outer component looks the quote up by id in the
 * shared lists, and the inner one derives the rest from that quote and the same lists: the sale it
 * led to, the ticket, the notes. The footer leads to payment while that sale is in progress, and
 * otherwise offers the next steps of a quote that is neither sold nor refused. Changing or
 * duplicating it goes through `ouvrir` to the entry window, while the invoice and the delivery
 * dialogs open on top of this one.
 */
import { Copy, FileText, Pencil, Receipt, ShoppingCart, Truck } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import { nomUtilisateur } from "@/core/access/roles";
import { useDroit } from "@/core/access/session";
import type { Jour } from "@/core/data/documents/formes";
import type { LigneDevis } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { dateHeureCourte, jourCourant, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateLongue } from "@/core/settings/fuseaux";
import { formaterPourcentage } from "@/core/settings/nombres";
import { fuseauEtablissement, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, lienWhatsApp } from "@/core/settings/telephones";
import { citer, joindre } from "@/core/settings/textes";
import { ActionsDocument } from "@/dialogs/documents/ActionsDocument";
import { BonsLivraison } from "@/dialogs/documents/BonsLivraison";
import { FactureTicket } from "@/dialogs/documents/FactureTicket";
import { LivraisonVente } from "@/dialogs/documents/LivraisonVente";
import { quantiteAuPrix, quantiteMesuree } from "@/domain/catalogue/articleCompte";
import { tarifMesure } from "@/domain/catalogue/mesures";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { type Devis, echeanceDevis, listeDevis, messageDevis } from "@/domain/documents/devis";
import { type FaitDevis, historiqueDevis } from "@/domain/documents/historiqueDevis";
import { venteLivree } from "@/domain/documents/livraisons";
import { modeleDevis } from "@/domain/documents/modeleDevis";
import { venteEnCours, ventesDuDevis } from "@/domain/documents/venteDevis";
import { partTva } from "@/domain/orders/contenuTicket";
import { routeEncaissement } from "@/domain/orders/routesSalle";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Pastille } from "@/ui/blocks/Pastille";
import { GrandTotal, RangeeMontant } from "@/ui/blocks/Totaux";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { classes } from "@/ui/theme/classes";
import { useEcranLarge } from "@/ui/theme/ecranLarge";
import { ApercuDevis } from "./ApercuDevis";
import { PastilleDevis } from "./colonnesDevis";
import { EtapesDevis, useEtapesDevis } from "./EtapesDevis";
import type { SuiteFenetre } from "./fenetres";

interface Proprietes extends SuiteFenetre {
  devisId: string;
}

export function FenetreDevis({ devisId, ...suite }: Proprietes) {
  // `jourCourant` is passed, not called, so React runs it once when the window opens. The day then
  // stays the same for the list and for the deadline text, even if midnight passes meanwhile.
  const [aujourdhui] = useState(jourCourant);
  // The list is built from `useListes`, so a quote changed elsewhere is picked up at the next
  // render. An id that the list does not hold gives undefined, and the window then shows nothing.
  const devis = indexerParId(listeDevis(useListes(), aujourdhui, fuseauEtablissement())).get(devisId);
  // The content is a separate component so that its hooks run with a quote in hand. Called here,
  // they would have to cope with a missing one, since hooks cannot come after an early return.
  return devis ? <Fiche devis={devis} aujourdhui={aujourdhui} {...suite} /> : null;
}

interface ProprietesFiche extends SuiteFenetre {
  devis: Devis;
  /**
   * The day fixed by `FenetreDevis`, handed down rather than read again so that the status and the
   * deadline are judged on the same date.
   */
  aujourdhui: Jour;
}

/** One quote: what it says, what the client answered, and what came of it. */
function Fiche({ devis, aujourdhui, onFermer, ouvrir }: ProprietesFiche) {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  // This right governs the steps, the recording of a sending, changing, duplicating and
  // delivering. Printing, WhatsApp and the invoice stay available without it.
  const prend = useDroit("commande.prendre");
  // One set of steps serves both the footer and `envoyer`, so both write through the same
  // `ecrire`.
  const etapes = useEtapesDevis(devis);
  // A single value for both dialogs, so the invoice and the delivery can't be open together;
  // undefined means neither.
  const [ouverte, setOuverte] = useState<"facture" | "livraison">();
  const large = useEcranLarge();
  const { _id, numero, client, objet, statut, note } = devis;
  // Printing or sending a draft also notes it as sent. Once the status has moved on, or without
  // the right, this is undefined: the same buttons still work but write nothing, so sending a
  // quote again doesn't change its status. `void` drops the promise, as click handlers don't wait
  // for it.
  const envoyer =
    statut === "brouillon" && prend ? () => void etapes.ecrire(() => etapes.noter("envoye")) : undefined;
  // `commandeId` is absent until the quote has been sold. `enDouble` holds the further sales made
  // from the same quote, and each gets its own warning with a link to reach it.
  const { commandeId, enDouble } = ventesDuDevis(donnees, devis);
  // The result is kept whole because `historiqueDevis` needs it too. It is computed even without a
  // sale, which is why the invoice button tests `ticket` and the notes section tests the length of
  // `bons`.
  const vente = venteLivree(donnees, commandeId ?? "");
  const { ticket, bons } = vente;
  // The seller is the person recorded on the quote, who may not be the one looking at it. The
  // printed paper and the preview both use this name.
  const vendeur = nomUtilisateur(donnees, devis.parId);
  // Without a sale the `&&` stops at the missing id. A true value puts the payment link in the
  // footer in place of the steps, and testing it also tells TypeScript that `commandeId` is a
  // string there.
  const enCours = commandeId && venteEnCours(donnees, commandeId);
  // The button is shown only if this gives a link. The message is built from the quote, the name
  // of the establishment and the same amount format as on screen.
  const whatsapp = lienWhatsApp(client.telephone, messageDevis(devis, reglages.nom, formaterMontant));
  return (
    <Fenetre
      forme="panneau"
      taille="plein"
      icone={FileText}
      titre={joindre(numero, client.entreprise || client.nom)}
      description={joindre(
        client.entreprise && client.nom,
        client.telephone && formaterTelephone(client.telephone),
        objet,
      )}
      onFermer={onFermer}
      pied={
        enCours ? (
          <LienBouton variante="principal" icone={ShoppingCart} to={routeEncaissement(commandeId)}>
            {traduire("Encaisser")}
          </LienBouton>
        ) : (
          prend &&
          statut !== "vendu" &&
          statut !== "refuse" && <EtapesDevis devis={devis} etapes={etapes} onVendu={onFermer} />
        )
      }
    >
      <div className="grid grid-cols-[minmax(0,1fr)] gap-6 lg:grid-cols-[minmax(0,5fr)_minmax(0,6fr)]">
        <div className="min-w-0">
          <SectionFormulaire titre={traduire("État")}>
            <Etat devis={devis} ticket={ticket?.numero} aujourdhui={aujourdhui} />
            {enDouble.map((double) => (
              <Encart key={double} ton="alerte">
                {traduire("Vendu deux fois, par deux appareils hors connexion. Annulez la vente en trop.")}
                <LienBouton to={routeEncaissement(double)} className="mt-2">
                  {traduire("Voir l’autre vente")}
                </LienBouton>
              </Encart>
            ))}
            <div className="flex flex-wrap gap-2">
              <ActionsDocument
                papier={() => modeleDevis({ emetteur: reglages, devis, vendeur, produits: donnees.produits })}
                libelleImprimer={traduire("Imprimer (A4)")}
                onEnvoi={envoyer}
              />
              {whatsapp && (
                <BoutonWhatsApp taille="md" href={whatsapp} onClick={envoyer}>
                  {traduire("Envoyer sur WhatsApp")}
                </BoutonWhatsApp>
              )}
              {prend && statut !== "vendu" && (
                <Bouton icone={Pencil} onClick={() => ouvrir({ genre: "saisie", devisId: _id })}>
                  {traduire("Modifier")}
                </Bouton>
              )}
              {prend && (
                <Bouton icone={Copy} onClick={() => ouvrir({ genre: "saisie", modeleId: _id })}>
                  {traduire("Dupliquer")}
                </Bouton>
              )}
              {ticket && (
                <Bouton icone={Receipt} onClick={() => setOuverte("facture")}>
                  {traduire("Facture (A4)")}
                </Bouton>
              )}
              {prend && commandeId && (
                <Bouton icone={Truck} onClick={() => setOuverte("livraison")}>
                  {traduire("Bon de livraison")}
                </Bouton>
              )}
            </div>
          </SectionFormulaire>
          <SectionFormulaire titre={traduire("Articles")}>
            {!large && <Lignes {...devis} />}
            <Totaux devis={devis} />
            {note && (
              <p className="text-petit wrap-anywhere whitespace-pre-wrap text-encre-2">{citer(note)}</p>
            )}
          </SectionFormulaire>
          {bons.length > 0 && (
            <SectionFormulaire titre={traduire("Bons de livraison")}>
              <BonsLivraison bons={bons} />
            </SectionFormulaire>
          )}
          <SectionFormulaire titre={traduire("Historique")}>
            <Historique faits={historiqueDevis(donnees, devis, vente, formaterMontant)} />
          </SectionFormulaire>
        </div>
        {large && <ApercuDevis devis={devis} vendeur={vendeur} />}
      </div>
      {ouverte === "facture" && ticket && (
        <FactureTicket ticket={ticket} onFermer={() => setOuverte(undefined)} />
      )}
      {ouverte === "livraison" && commandeId && (
        <LivraisonVente commandeId={commandeId} onFermer={() => setOuverte(undefined)} />
      )}
    </Fenetre>
  );
}

interface ProprietesEtat {
  devis: Devis;
  /**
   * The number of the ticket, undefined as long as the sale has none; the text then keeps the date
   * alone.
   */
  ticket: string | undefined;
  aujourdhui: Jour;
}

/**
 * Puts the expiry date and the time left side by side. An expired quote has its date in bold and
 * in the alert colour, whereas an urgent deadline colours just the text after it.
 */
function Etat({ devis, ticket, aujourdhui }: ProprietesEtat) {
  const { statut, creeLe, valideJusquau } = devis;
  // This may be empty, in which case the expiry date stands without a remark after it.
  const echeance = echeanceDevis(devis, aujourdhui);
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1 text-petit text-encre-2">
      <PastilleDevis statut={statut} />
      <span>
        {joindre(
          traduire("Du {date}", { date: dateLongue(jourLocal(creeLe)) }),
          ticket && traduire("Ticket {numero}", { numero: ticket }),
        )}
      </span>
      <span className="w-full">
        <span className={classes(statut === "echu" && "font-semibold text-alerte")}>
          {traduire("Valable jusqu’au {date}", { date: dateLongue(valideJusquau) })}
        </span>
        {echeance && <span className={classes(echeance.urgent && "text-alerte")}> · {echeance.texte}</span>}
      </span>
    </div>
  );
}

/** In place of the paper, where it can't be read. */
function Lignes({ lignes }: Pick<Devis, "lignes">) {
  const produits = useStore(donneesLocales, (donnees) => indexerParId(donnees.produits));
  // Describes the quantity under the name of an article, next to its unit price; the amount of the
  // whole line is computed apart by `montantLigne`.
  const quantite = (ligne: LigneDevis) => {
    const prix = formaterMontant(ligne.prix);
    // The measure is sought from the product and the price of this line together. The product may
    // be gone from the lists, or the line may have no `produitId`, so the lookup can come back
    // empty.
    const mesuree = quantiteMesuree({
      ...ligne,
      mesure: tarifMesure(produits.get(ligne.produitId ?? ""), ligne.prix),
    });
    // A line that isn't sold by measure falls back to quantity times price: for a `qte` of 2 the
    // text reads "2 × " and then the formatted unit price.
    return mesuree ? quantiteAuPrix(mesuree.quantite, prix) : `${texteDecimal(ligne.qte)} × ${prix}`;
  };
  return (
    <ul className="divide-y divide-trait text-petit">
      {lignes.map((ligne, rang) => (
        <li key={rang} className="flex items-baseline gap-3 py-1.5">
          <span className="min-w-0 flex-1 wrap-anywhere">
            {ligne.nom}
            <span className="chiffres block text-xs text-encre-3">{quantite(ligne)}</span>
          </span>
          <span className="chiffres">{formaterMontant(montantLigne(ligne))}</span>
        </li>
      ))}
    </ul>
  );
}

/**
 * Goes from the gross amount to the net one, taking off the discount. The VAT row tells the share
 * already contained in the net, so it must not be added to the total.
 */
function Totaux({ devis }: { devis: Devis }) {
  // Without `tva` the VAT row disappears and the total is no longer labelled as including tax.
  const { tva, taux } = useReglagesCourants().fiscalite;
  // The amounts come ready from the quote and are not added up here. `!!remise` matters below: a
  // bare 0 would be printed by React as a stray "0", while false prints nothing.
  const { lignes, brut, remise, net } = devis;
  return (
    <dl>
      <RangeeMontant libelle={traduirePluriel(lignes.length, "{n} ligne", "{n} lignes")} montant={brut} />
      {!!remise && <RangeeMontant deduit libelle={traduire("Remise")} montant={remise} />}
      {tva && (
        <RangeeMontant
          libelle={traduire("dont TVA {taux}", { taux: formaterPourcentage(taux) })}
          montant={partTva(net, taux).montant}
        />
      )}
      <GrandTotal libelle={tva ? traduire("Total TTC") : traduire("Total")} montant={net} />
    </dl>
  );
}

/**
 * Shows the facts in the order received, so sorting belongs to `historiqueDevis`. They carry no id
 * here, hence the position as key, which is enough for rows that hold no state.
 */
const Historique = ({ faits }: { faits: readonly FaitDevis[] }) => (
  <ol className="flex flex-col gap-3">
    {faits.map(({ creeLe, libelle, detail, ton }, rang) => (
      <li key={rang} className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1 text-petit">
        <Pastille point ton={ton}>
          {libelle}
        </Pastille>
        <span className="chiffres text-xs text-encre-3">{dateHeureCourte(creeLe)}</span>
        <span className="w-full wrap-anywhere text-encre-2">{detail}</span>
      </li>
    ))}
  </ol>
);
