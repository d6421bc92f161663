/*
 * Shows the state and history of one serial number in a panel and lets a permitted user take that
 * device out of stock. The device is looked up from the shared lists on each render, so the only
 * thing remembered locally is whether the removal form is open. The footer button opens the form,
 * the form performs the write, and its success callback closes the whole panel, while cancelling
 * only folds the form away. Each history event is paired with its own ticket before being turned
 * into a sentence.
 */
import { PackageMinus, Printer, Smartphone } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import { nomUtilisateur, voitCouts } from "@/core/access/roles";
import { useUtilisateur } from "@/core/access/session";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { MotifPerte } from "@/core/data/documents/stock";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { imprimerTicketVente } from "@/devices/output/imprimerTicketVente";
import { PastilleGarantie, PastilleStatutSerie } from "@/dialogs/articles/PastillesSerie";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { type EtatNumeroSerie, type EvenementSerie, etatNumerosSerie } from "@/domain/stock/series";
import { MOTIFS_PERTE } from "@/domain/stock/unites";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Pastille } from "@/ui/blocks/Pastille";
import { CadreFormulaire, ResumeRefus } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { sortirAppareil } from "@/writers/stock/mouvements";
import { nomArticle } from "../log/journalStock";

/** The life of one device, with the way to take it out of stock. */
export function FenetreSerie({ numero, onFermer }: { numero: string; onFermer: () => void }) {
  const utilisateur = useUtilisateur();
  const donnees = useListes();
  // While this is true the footer buttons disappear and the form is shown under the history, so
  // only one of the two is offered at a time.
  const [sortie, setSortie] = useState(false);
  const etat = etatNumerosSerie(donnees).get(numero);
  // An unknown number or a missing user renders nothing. The return has to stay below the three
  // hooks above, because React needs the same hooks to run in the same order on every render.
  if (!etat || !utilisateur) return null;
  const { articleId, statut, vente, cout, historique } = etat;
  const article = nomArticle(donnees.articles, articleId);
  // A device without a sale passes undefined as the order id, and without a ticket in the result
  // the duplicate button is left out.
  const { ticket } = ticketDeCommande(donnees.tickets, vente?.commandeId);
  // Needs both a device in stock and the right to move stock. It guards the form as well as the
  // button, so an open form vanishes if the device leaves stock in the meantime.
  const sort = statut === "stock" && aDroit(utilisateur.role, "stock.mouvement");
  return (
    <Fenetre
      forme="panneau"
      icone={Smartphone}
      titre={numero}
      description={article}
      onFermer={onFermer}
      pied={
        !sortie &&
        (ticket || sort) && (
          <>
            {ticket && (
              <Bouton
                icone={Printer}
                onClick={() => imprimerTicketVente(ticket, nomUtilisateur(donnees, ticket.caissierId), true)}
              >
                {traduire("Duplicata du ticket")}
              </Bouton>
            )}
            {sort && (
              <Bouton variante="danger" icone={PackageMinus} onClick={() => setSortie(true)}>
                {traduire("Retirer du stock")}
              </Bouton>
            )}
          </>
        )
      }
    >
      <div className="flex flex-wrap gap-2">
        <PastilleStatutSerie statut={statut} />
        {vente &&
          (vente.garantie ? (
            <PastilleGarantie etat={etat} />
          ) : (
            <Pastille>{traduire("Vendu sans garantie")}</Pastille>
          ))}
        {voitCouts(utilisateur.role) && cout !== undefined && (
          <Pastille>
            {traduire("Coût d’achat : {montant}", { montant: formaterMontant(Math.round(cout)) })}
          </Pastille>
        )}
      </div>
      <ol className="my-4 divide-y divide-trait">
        {historique.map((evenement, rang) => (
          <li key={rang} className="py-2.5">
            <span className="block text-xs text-encre-3">{dateHeureCourte(evenement.le)}</span>
            {recit(evenement, ticketDeCommande(donnees.tickets, evenement.commandeId))}
          </li>
        ))}
      </ol>
      {sortie && sort && (
        <SortieAppareil
          etat={etat}
          article={article}
          parId={utilisateur._id}
          onAnnuler={() => setSortie(false)}
          onSorti={onFermer}
        />
      )}
    </Fenetre>
  );
}

/**
 * The meaning of detail depends on quoi: the supplier for a reception, the return's number for a
 * customer return, and a loss reason in the final case, which catches every kind not tested before
 * it.
 */
function recit(
  { quoi, detail = "", remisEnStock }: EvenementSerie,
  { ticket, client }: ReturnType<typeof ticketDeCommande>,
): string {
  if (quoi === "reception")
    return detail ? traduire("Reçu de {fournisseur}", { fournisseur: detail }) : traduire("Reçu en stock");
  // A sale whose ticket is not found passes undefined in the ticket position, so ticket.numero is
  // never read on a missing ticket.
  if (quoi === "vente")
    return joindre(
      traduire("Vendu"),
      ticket && traduire("ticket {numero}", { numero: ticket.numero }),
      client,
    );
  // An absent remisEnStock counts as false, so such a return is told as staying out of stock.
  if (quoi === "retour")
    return remisEnStock
      ? traduire("Rendu par le client ({numero}), remis en stock", { numero: detail })
      : traduire("Rendu par le client ({numero}), hors stock", { numero: detail });
  // A known reason such as "casse" becomes its label and any other text is shown as it stands.
  // Testing own keys matters: a plain lookup of "toString" would find the inherited function
  // instead of falling back to the text.
  const motif = Object.hasOwn(MOTIFS_PERTE, detail) ? MOTIFS_PERTE[detail as MotifPerte] : detail;
  return traduire("Sorti du stock : {motif}", { motif });
}

/**
 * The choices appear in this order, with their labels read from MOTIFS_PERTE.
 */
const MOTIFS: readonly MotifPerte[] = ["vol", "casse", "offert", "autre"];

interface ProprietesSortie {
  etat: EtatNumeroSerie;
  article: string;
  parId: IdPersonne;
  onAnnuler: () => void;
  onSorti: () => void;
}

function SortieAppareil({ etat, article, parId, onAnnuler, onSorti }: ProprietesSortie) {
  const formulaire = useFormulaire({
    bref: true,
    // The explicit return type lets the field hold any MotifPerte, not just what would be inferred
    // from the starting "vol".
    depart: (): { motif: MotifPerte } => ({ motif: "vol" }),
    enregistrer: async ({ motif }) => {
      // The write is awaited first: if it rejects, neither the notification nor the closing below
      // runs, and the panel stays open.
      await sortirAppareil(etat, motif, parId);
      notifier(traduire("Appareil sorti du stock"), {
        detail: joindre(article, etat.numero, MOTIFS_PERTE[motif]),
      });
      // Comes last because the parent passes its own onFermer here, which closes the panel
      // containing this form.
      onSorti();
    },
  });
  // Selecting this single field means other changes in the form's state do not re-render this
  // component through this subscription.
  const occupe = useStore(formulaire.etat, (presente) => presente.occupe);
  return (
    <CadreFormulaire de={formulaire} className="flex flex-col gap-4 rounded-xl border border-trait p-4">
      <ChampDe groupe de={formulaire} nom="motif" libelle={traduire("Motif")}>
        {({ valeur, onChange }) => (
          <GroupeChoix
            libelle={traduire("Motif")}
            options={MOTIFS.map((id) => ({ id, libelle: MOTIFS_PERTE[id] }))}
            valeur={valeur}
            onChoisir={onChange}
          />
        )}
      </ChampDe>
      <ResumeRefus de={formulaire} />
      <div className="flex flex-wrap justify-end gap-2">
        <Bouton variante="fantome" onClick={onAnnuler}>
          {traduire("Annuler")}
        </Bouton>
        <Bouton type="submit" variante="destructif" chargement={occupe}>
          {traduire("Retirer du stock")}
        </Bouton>
      </div>
    </CadreFormulaire>
  );
}
