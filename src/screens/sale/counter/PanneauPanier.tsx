import {
  Check,
  ChevronRight,
  Clock,
  FileText,
  PackageCheck,
  Percent,
  Printer,
  ShoppingCart,
  UserRound,
  WalletCards,
} from "lucide-react";
import type { DonneesLocales } from "@/core/data/donneesLocales";
import { indexer, indexerParId } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formaterNombre } from "@/core/settings/nombres";
import { reglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephoneClient } from "@/core/settings/telephones";
import { imprimerTicketVente } from "@/devices/output/imprimerTicketVente";
import { comptesClients } from "@/domain/customers/comptesClients";
import { remiseForfaits } from "@/domain/offers/forfaits";
import { partTva } from "@/domain/orders/contenuTicket";
import { economiesVente } from "@/domain/orders/panier";
import { remisesCommande } from "@/domain/orders/totauxCommande";
import { ticketDeCommande } from "@/domain/stock/series";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { useDerniereLigneVisible } from "@/ui/blocks/derniereLigneVisible";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { GrandTotal, RangeeMontant } from "@/ui/blocks/Totaux";
import { classes } from "@/ui/theme/classes";
import { abandonnerVente, imprimerNote, ouvrirRemise } from "./actionsPanier";
import { autresRubriques } from "./autresRubriques";
import { CarteLigneEnregistree, CarteLignePanier } from "./CarteLignePanier";
import { EcranVenteEncaissee } from "./EcranVenteEncaissee";
import { encaisserVente } from "./encaisserVente";
import {
  changerPanier,
  etatVente,
  niveauVendeur,
  nouvelleVente,
  ouvrirDialogue,
  useVente,
  vendeur,
} from "./etatVente";
import { ForfaitsClientVente } from "./ForfaitsVente";
import { focaliserRecherche, pointeurFin } from "./focaliserRecherche";
import { mettreEnAttente } from "./PaniersEnAttente";

type Vente = ReturnType<typeof useVente>;

/** Where the sale comes from. */
function titreVente(donnees: DonneesLocales, commandeId: string | undefined): string {
  if (!commandeId) return traduire("Panier");
  const fiche = indexer(donnees.commandesClients, "commandeId").get(commandeId)?.[0];
  if (fiche) return traduire("Commande {numero} · {nom}", { numero: fiche.numero, nom: fiche.client.nom });
  const seance = indexer(donnees.seances, "commandeId").get(commandeId)?.[0];
  if (seance)
    return traduire("Séance · {jeu}", {
      jeu: indexerParId(donnees.ressources).get(seance.posteId)?.nom ?? "",
    });
  const vente = indexer(donnees.proformaEtapes, "commandeId")
    .get(commandeId)
    ?.find(({ etape }) => etape === "vente");
  const devis = vente && indexerParId(donnees.proformas).get(vente.proformaId);
  if (devis)
    return traduire("Devis {numero} · {client}", {
      numero: devis.numero,
      client: devis.client.entreprise || devis.client.nom,
    });
  return traduire("Panier repris");
}

export function PanneauPanier() {
  const vente = useVente();
  const liste = useDerniereLigneVisible<HTMLUListElement>(vente.panier);
  const { donnees, commandeId, panier, enChemin, occupe, venteFaite, chiffres } = vente;
  const { nombre, enregistrees } = chiffres;
  if (venteFaite && !nombre) {
    const { ticket } = venteFaite;
    return (
      <EcranVenteEncaissee
        key={ticket._id}
        vente={venteFaite}
        caissier={vendeur().nom}
        onFacture={autresRubriques.facture && (() => ouvrirDialogue({ nom: "facture", ticket }))}
        onSuivante={() => {
          etatVente.setState({ venteFaite: undefined });
          focaliserRecherche();
        }}
      />
    );
  }

  const forfaits = new Map(
    (commandeId ? remisesCommande(donnees, commandeId).ecrites : []).flatMap(({ forfait }) =>
      (forfait?.lignes ?? []).map(({ ligneId }) => [ligneId, forfait?.numero] as const),
    ),
  );
  return (
    <div className="flex h-full min-h-0 flex-col">
      <div className="flex flex-col gap-3 px-4 pt-4 pb-3 sm:px-5 bas:gap-2 bas:pt-2 bas:pb-1">
        <header className="flex items-center gap-3">
          <span className="grid size-10 shrink-0 place-items-center rounded-lg bg-surface-2 text-encre-2">
            <ShoppingCart className="size-4.5" />
          </span>
          <div className="min-w-0 flex-1">
            <h2 className="truncate text-[15px] leading-5 font-semibold">
              {titreVente(donnees, commandeId)}
            </h2>
            <p className="chiffres text-xs text-encre-3">
              {traduirePluriel(nombre, "{n} article", "{n} articles")}
            </p>
          </div>
          {panier.length > 0 ? (
            <Bouton variante="fantome" taille="sm" disabled={occupe} onClick={() => changerPanier(() => [])}>
              {traduire("Vider")}
            </Bouton>
          ) : (
            commandeId && (
              <Bouton variante="fantome" taille="sm" disabled={occupe} onClick={nouvelleVente}>
                {traduire("Nouvelle vente")}
              </Bouton>
            )
          )}
        </header>
        <BoutonClient {...vente} />
        <ForfaitsClientVente />
      </div>

      {nombre > 0 ? (
        <ul
          ref={liste}
          aria-label={traduire("Articles de la vente")}
          className="min-h-0 flex-1 overflow-y-auto px-4 max-lg:max-h-[45dvh] sm:px-5 lg:overscroll-contain"
        >
          {enregistrees.map((ligne) => (
            <CarteLigneEnregistree
              key={ligne._id}
              ligne={ligne}
              donnees={donnees}
              forfait={forfaits.get(ligne._id)}
            />
          ))}
          {enChemin.map((ligne, i) => (
            <CarteLignePanier key={`envoi ${i}`} ligne={ligne} donnees={donnees} />
          ))}
          {panier.map((ligne, i) => (
            <CarteLignePanier key={i} ligne={ligne} donnees={donnees} index={i} />
          ))}
        </ul>
      ) : (
        <PanierVide {...vente} />
      )}

      <footer className="border-t border-trait px-4 pt-3 pb-4 sm:px-5 bas:pt-2 bas:pb-3">
        <Totaux {...vente} />
        <Actions {...vente} />
      </footer>
    </div>
  );
}

function BoutonClient({ donnees, client }: Vente) {
  const du = client ? (comptesClients(donnees).get(client._id)?.du ?? 0) : 0;
  const detail = !client
    ? traduire("Choisir un client : ardoise, fidélité, prix de gros")
    : du > 0
      ? traduire("Ardoise : {montant}", { montant: formaterMontant(du) })
      : client.telephone
        ? formaterTelephoneClient(client.telephone)
        : traduire("Client enregistré");
  return (
    <button
      type="button"
      onClick={() => ouvrirDialogue({ nom: "client" })}
      className="flex w-full items-center gap-3 rounded-xl border border-trait px-3 py-2.5 text-left transition-colors hover:border-trait-fort hover:bg-surface-2 bas:py-0.5"
    >
      {client ? (
        <AvatarTeinte nom={client.nom} />
      ) : (
        <span className="grid size-10 shrink-0 place-items-center rounded-full bg-surface-2 text-encre-3">
          <UserRound className="size-4.5" />
        </span>
      )}
      <span className="min-w-0 flex-1">
        <span className="block truncate text-[13px] leading-5 font-medium">
          {client?.nom ?? traduire("Client de passage")}
        </span>
        <span
          className={classes(
            "chiffres block truncate text-xs leading-4",
            du > 0 ? "text-laiton" : "text-encre-3",
          )}
        >
          {detail}
        </span>
      </span>
      {client?.tarif && (
        <Pastille ton="succes">{client.tarif === "gros" ? traduire("Gros") : traduire("Demi-gros")}</Pastille>
      )}
      <ChevronRight className="size-4 text-encre-3" />
    </button>
  );
}

function PanierVide({ donnees, derniereSoldee }: Vente) {
  const { ticket } = ticketDeCommande(donnees.tickets, derniereSoldee);
  return (
    <div className="min-h-0 flex-1 overflow-y-auto px-4 sm:px-5">
      <EtatVide
        icone={ShoppingCart}
        titre={traduire("Panier vide")}
        description={traduire("Scannez un article ou choisissez-le dans la liste.")}
      />
      {ticket && (
        <div className="rounded-xl border border-trait p-3.5">
          <p className="text-xs text-encre-3">{traduire("Dernière vente")}</p>
          <p className="chiffres flex justify-between gap-3 text-sm font-semibold">
            <span>{ticket.numero}</span>
            <span>{formaterMontant(ticket.net)}</span>
          </p>
          <div className="mt-2.5 flex gap-2 *:flex-1">
            {autresRubriques.facture && (
              <Bouton taille="sm" icone={FileText} onClick={() => ouvrirDialogue({ nom: "facture", ticket })}>
                {traduire("Facture")}
              </Bouton>
            )}
            <Bouton
              taille="sm"
              icone={Printer}
              onClick={() => imprimerTicketVente(ticket, vendeur().nom, true)}
            >
              {traduire("Ticket")}
            </Bouton>
          </div>
        </div>
      )}
    </div>
  );
}

function Totaux({ donnees, commandeId, panier, enChemin, chiffres }: Vente) {
  const { tva, taux } = reglagesCourants().fiscalite;
  const { nombre, enregistrees, montantPanier, remisePanier, totaux, taxeSejour, aPayer } = chiffres;
  const economies = economiesVente([...enregistrees, ...enChemin, ...panier], donnees.produits);
  const parForfait = commandeId ? remiseForfaits(remisesCommande(donnees, commandeId).ecrites) : undefined;
  const remise = totaux.remise + remisePanier - (parForfait?.montant ?? 0);
  const net = totaux.net + Math.max(0, montantPanier - remisePanier);
  const partDeTva = tva ? partTva(net - Math.min(net, taxeSejour), taux).montant : 0;
  return (
    <dl>
      {nombre > 0 && (
        <>
          <RangeeMontant libelle={traduire("Sous-total")} montant={totaux.brut + montantPanier + economies} />
          {economies > 0 && (
            <RangeeMontant libelle={traduire("Promotions et prix de gros")} montant={economies} deduit />
          )}
          {parForfait && (
            <RangeeMontant libelle={traduire("Payé par forfait")} montant={parForfait.montant} deduit />
          )}
          {remise > 0 && <RangeeMontant libelle={traduire("Remise")} montant={remise} deduit />}
          {totaux.paye > 0 && <RangeeMontant libelle={traduire("Déjà payé")} montant={totaux.paye} deduit />}
          {partDeTva > 0 && (
            <RangeeMontant
              libelle={traduire("dont TVA ({taux} %)", { taux: formaterNombre(taux) })}
              montant={partDeTva}
            />
          )}
        </>
      )}
      <GrandTotal libelle={traduire("Total à payer")} montant={aPayer} />
    </dl>
  );
}

/** Two by two; on one row, each word under its icon, where the list of articles needs the height. */
const GRILLE_ACTIONS =
  "grid grid-cols-2 gap-2 *:h-10 *:px-2 *:text-[13px] bas:grid-cols-4 bas:gap-1.5 bas:*:h-13 bas:*:flex-col bas:*:gap-1 bas:*:px-0 bas:*:text-[11px] bas:*:leading-3 bas:*:whitespace-normal";

function Actions({ donnees, commandeId, panier, envoi, occupe, chiffres }: Vente) {
  const { nombre, enregistrees, totaux, aPayer } = chiffres;
  const fige = occupe || nombre === 0;
  const estCommandeClient = !!commandeId && indexer(donnees.commandesClients, "commandeId").has(commandeId);
  const sansPanier = panier.length === 0 && !envoi;
  const aTerminer = aPayer <= 0 && (nombre > 0 || totaux.paye > 0);
  const aAbandonner = !!commandeId && sansPanier && enregistrees.length === 0 && totaux.paye === 0;
  return (
    <div className="mt-3 flex flex-col gap-2.5 bas:mt-1.5 bas:gap-2">
      <div className={GRILLE_ACTIONS}>
        {niveauVendeur("remise.appliquer") && (
          <Bouton
            icone={Percent}
            title={traduire("Remise (F4)")}
            disabled={occupe || aPayer <= 0}
            onClick={() => ouvrirRemise()}
          >
            {traduire("Remise")}
          </Bouton>
        )}
        <Bouton
          icone={Printer}
          title={traduire("Imprimer la note pour le client, avant le paiement")}
          disabled={fige}
          onClick={imprimerNote}
        >
          {traduire("Imprimer")}
        </Bouton>
        <Bouton
          icone={Clock}
          title={traduire("Mettre en attente (F6)")}
          disabled={fige}
          onClick={mettreEnAttente}
        >
          {traduire("Mettre en attente")}
        </Bouton>
        {!estCommandeClient && (
          <Bouton
            icone={PackageCheck}
            disabled={fige}
            onClick={() => ouvrirDialogue({ nom: "commandeClient" })}
          >
            {traduire("Commande client")}
          </Bouton>
        )}
      </div>
      {niveauVendeur("commande.encaisser") && (
        <Bouton
          variante="principal"
          taille="lg"
          icone={aTerminer ? Check : WalletCards}
          title={aTerminer ? undefined : traduire("Encaisser (F9)")}
          chargement={occupe}
          disabled={aPayer <= 0 && !aTerminer}
          onClick={encaisserVente}
          className="chiffres"
        >
          {aTerminer
            ? traduire("Terminer la vente")
            : traduire("Encaisser {montant}", { montant: formaterMontant(aPayer) })}
        </Bouton>
      )}
      {pointeurFin() && (
        <button
          type="button"
          onClick={() => ouvrirDialogue({ nom: "aide" })}
          className="-my-1 py-1 text-center text-xs text-encre-3 hover:text-encre [@media(max-height:760px)]:hidden"
        >
          {traduire("F9 encaisser · F2 chercher · F1 tous les raccourcis")}
        </button>
      )}
      {aAbandonner && (
        <Bouton variante="danger" disabled={occupe} onClick={abandonnerVente}>
          {traduire("Abandonner cette vente")}
        </Bouton>
      )}
    </div>
  );
}
