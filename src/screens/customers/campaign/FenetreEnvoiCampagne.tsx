/*
 * Guides the person through a campaign, one WhatsApp chat after another. useDestinataires joins
 * the campaign's client ids with the accounts and the recorded sendings, and prepares a link with
 * the filled-in message for those who can be reached. Opening a link through OuvrirMessage records
 * the sending; when that record appears in the lists, the recipient counts as opened and the
 * footer moves on to the next. Progress lives in those records and not in the window, so closing
 * it loses nothing that was recorded.
 */
import { MessageCircle } from "lucide-react";
import { type ReactNode, useMemo } from "react";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, lienWhatsApp, normaliserTelephone } from "@/core/settings/telephones";
import { clientsContactes, numerosRefuses, remplirMessage } from "@/domain/customers/campagnes";
import { type CompteClient, comptesClients } from "@/domain/customers/comptesClients";
import { creditPrepaye } from "@/domain/payments/modesPaiement";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { enregistrerEnvoiCampagne } from "@/writers/customers/clients";

/**
 * onRetour serves the back button, while onFermer serves both the window's own closing and the
 * button shown at the end.
 */
interface Proprietes {
  campagneId: string;
  onRetour: () => void;
  onFermer: () => void;
}

/**
 * The link already contains the whole message. The ouvert flag says that an opening was recorded,
 * not that the message was sent, which happens in WhatsApp.
 */
interface Destinataire {
  client: CompteClient["client"];
  lien: string;
  ouvert: boolean;
}

/** The clients of a campaign who can still be written to, each with their message ready. */
function useDestinataires(campagneId: string) {
  const donnees = useListes();
  const { campagnes, envoisCampagnes } = donnees;
  const { nom: etablissement } = useReglagesCourants();
  // Undefined when the id isn't in the list; the recipients are then empty and the window renders
  // nothing.
  const campagne = indexerParId(campagnes).get(campagneId);
  const comptes = comptesClients(donnees);
  const destinataires = useMemo(() => {
    const contactes = clientsContactes(campagneId, envoisCampagnes);
    const clients = [...comptes.values()].map(({ client }) => client);
    // Built from all the clients with an account, not just those of the campaign, so a number
    // refused on one card can also rule out another card that shares it.
    const refuses = numerosRefuses(clients, normaliserTelephone);
    // Keeps the order of the campaign's ids. Returning an empty array drops a client, since
    // flatMap adds nothing for it.
    return (campagne?.clientIds ?? []).flatMap((clientId): Destinataire | never[] => {
      const compte = comptes.get(clientId);
      // An id chosen for the campaign may no longer have an account.
      if (!compte) return [];
      const { client } = compte;
      // Numbers go through the same normaliser here as in the set of refused ones; otherwise the
      // same number written in two ways would slip past the comparison.
      if (client.sansMessages || refuses.has(normaliserTelephone(client.telephone))) return [];
      const { nom, genre } = client;
      // What the message can be filled with. The balance comes from the account as it stands now,
      // so the text reflects the present credit and not that of the day the campaign was created.
      const personne = { nom, genre, solde: creditPrepaye(compte), etablissement };
      const lien = lienWhatsApp(
        client.telephone,
        remplirMessage(campagne?.message ?? "", personne, formaterMontant),
      );
      // No link means that this client can't be written to, so they are left out of the list and
      // of the total too.
      return lien ? { client, lien, ouvert: contactes.has(clientId) } : [];
    });
  }, [campagneId, campagne, comptes, envoisCampagnes, etablissement]);
  return { campagne, destinataires };
}

/**
 * The principal variant is the larger button of the footer; the table uses the small one.
 */
interface ProprietesOuvrir {
  campagneId: string;
  a: Destinataire;
  principal?: boolean;
  children: ReactNode;
}

/** Opens the chat with the message ready, and notes it: whether or not that succeeds, the chat opens. */
const OuvrirMessage = ({
  campagneId,
  a: { client, lien },
  principal = false,
  children,
}: ProprietesOuvrir) => (
  <BoutonWhatsApp
    href={lien}
    taille={principal ? "md" : "sm"}
    className={principal ? undefined : "h-10"}
    onClick={() => void enregistrerEnvoiCampagne(campagneId, client._id, auteurCourant()).catch(() => {})}
  >
    {children}
  </BoutonWhatsApp>
);

/**
 * A function of the campaign id, because the button in the last column needs it to record the
 * opening.
 */
const colonnesEnvoi = (campagneId: string): readonly Colonne<Destinataire>[] => [
  {
    cle: "client",
    titre: traduire("Client"),
    cellule: ({ client: { nom, telephone } }) => (
      <>
        {nom}
        <span className="block text-xs font-normal text-encre-3">{formaterTelephone(telephone)}</span>
      </>
    ),
  },
  {
    cle: "etat",
    titre: traduire("État"),
    // When it is false, React renders nothing and the cell stays empty.
    cellule: ({ ouvert }) => ouvert && <Pastille ton="succes">{traduire("Ouvert")}</Pastille>,
    largeur: 6,
    carte: "valeur",
  },
  {
    cle: "ouvrir",
    titre: traduire("Message"),
    // The button stays after a first opening, so a chat that was closed before sending can be
    // opened again. Doing so records the opening again.
    cellule: (destinataire) => (
      <OuvrirMessage campagneId={campagneId} a={destinataire}>
        {destinataire.ouvert ? traduire("Rouvrir") : traduire("Ouvrir WhatsApp")}
      </OuvrirMessage>
    ),
    largeur: 12,
    carte: "actions",
  },
];

const cle = ({ client }: Destinataire) => client._id;

/** Opens the chat of each client of a campaign in turn; the person presses Send there. */
export function FenetreEnvoiCampagne({ campagneId, onRetour, onFermer }: Proprietes) {
  const { campagne, destinataires } = useDestinataires(campagneId);
  // Keeps the same columns between renders, although the recipients change after an opening.
  const colonnes = useMemo(() => colonnesEnvoi(campagneId), [campagneId]);
  // Placed after the hooks, which must run on every render whether or not the campaign is found.
  if (!campagne) return null;
  // Counted among the clients who can be reached, so the total may be smaller than the campaign's
  // own number of clients. With 10 ids, 2 of them unreachable and 3 opened, the window says 3 / 8.
  const ouverts = destinataires.filter(({ ouvert }) => ouvert).length;
  // The first one not yet opened, in campaign order, even if later ones were opened from the
  // table. When there is none, which includes an empty list, the footer offers to finish instead.
  const suivant = destinataires.find(({ ouvert }) => !ouvert);
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      icone={MessageCircle}
      titre={campagne.nom}
      description={traduire("{n} / {total} messages ouverts dans WhatsApp", {
        n: ouverts,
        total: destinataires.length,
      })}
      onFermer={onFermer}
      pied={
        <>
          <Bouton variante="fantome" onClick={onRetour}>
            {traduire("Retour")}
          </Bouton>
          {suivant ? (
            <OuvrirMessage principal campagneId={campagneId} a={suivant}>
              {traduire("Ouvrir le suivant : {nom}", { nom: suivant.client.nom })}
            </OuvrirMessage>
          ) : (
            <Bouton variante="principal" onClick={onFermer}>
              {traduire("Campagne terminée")}
            </Bouton>
          )}
        </>
      }
    >
      <div className="flex flex-col gap-4">
        <Encart>
          {traduire(
            "WhatsApp s’ouvre avec le message prêt : appuyez sur Envoyer, puis revenez ici pour le suivant.",
          )}
        </Encart>
        <p className="rounded-xl bg-surface-2 px-4 py-3 text-petit wrap-anywhere whitespace-pre-wrap">
          {campagne.message}
        </p>
        <CadreCarte className="overflow-clip">
          <Tableau
            libelle={traduire("Clients")}
            colonnes={colonnes}
            lignes={destinataires}
            cle={cle}
            vide={<EtatVide icone={MessageCircle} titre={traduire("Aucun client à qui écrire")} />}
          />
        </CadreCarte>
      </div>
    </Fenetre>
  );
}
