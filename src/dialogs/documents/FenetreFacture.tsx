/*
 * Lets the client's details be typed beside a sale's A4 invoice before it is printed. The starting
 * details come from the client found for the invoice or, failing that, from a name on the ticket's
 * orders. One state object then feeds the same builder twice: a deferred copy becomes the HTML of
 * the preview, and the current copy becomes the paper handed to the footer's actions. Typing
 * changes that state alone, and nothing here writes to the stored data.
 */
import { FileText } from "lucide-react";
import { useDeferredValue, useMemo } from "react";
import type { Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { type Reglages, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { rendreDocumentHtml } from "@/devices/pages/rendreDocumentHtml";
import { STYLE_DOCUMENT_A4 } from "@/devices/pages/styleDocumentA4";
import { clientDossier } from "@/domain/bookings/commandesAutresModules";
import { clientDeFacture } from "@/domain/documents/clientDeFacture";
import type { ClientDocument } from "@/domain/documents/documentA4";
import { modeleFacture } from "@/domain/documents/modeleFacture";
import { ApercuPage } from "@/ui/blocks/ApercuPage";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Champ } from "@/ui/forms/Champ";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useEtatGarde } from "@/ui/forms/useEtatGarde";
import { ActionsDocument } from "./ActionsDocument";

/**
 * The subject belongs to the invoice, not to the client, but shares one state object so that a
 * single setter serves the whole form.
 */
interface Saisie extends ClientDocument {
  objet?: string;
}

/**
 * Takes the subject out first, so that only client fields reach the client. A name of spaces trims
 * to "" and becomes the translated "Client", which fills the preview while the footer's action is
 * disabled.
 */
const factureDe = (ticket: Ticket, { objet, ...client }: Saisie, emetteur: Reglages) =>
  modeleFacture({
    emetteur,
    ticket,
    client: { ...client, nom: client.nom.trim() || traduire("Client") },
    objet: objet?.trim(),
  });

/** A stay or a job names who it is for, with a client's record or without. */
function clientDuDossier(ticket: Ticket): Saisie {
  const donnees = donneesLocales.getState();
  // The first non-empty name wins: orders giving "", "A" and "B" yield "A". With none, the name
  // stays "" and the footer's action waits for one to be typed.
  const trouve = ticket.commandes.map((id) => clientDossier(donnees, id)).find((client) => client?.nom);
  return { nom: trouve?.nom ?? "" };
}

/** The A4 invoice of a sale, in its client's name. Nothing of it is recorded: the ticket says it all. */
export function FenetreFacture({ ticket, onFermer }: { ticket: Ticket; onFermer: () => void }) {
  const reglages = useReglagesCourants();
  const [saisie, setSaisie] = useEtatGarde<Saisie>(
    `facture ${ticket._id}`,
    () => clientDeFacture(donneesLocales.getState(), ticket) ?? clientDuDossier(ticket),
  );
  // The fields show the current state while the preview may lag behind it, so a keystroke need not
  // wait for the page to be rendered.
  const vue = useDeferredValue(saisie);
  const apercu = useMemo(() => rendreDocumentHtml(factureDe(ticket, vue, reglages)), [ticket, vue, reglages]);
  const champ = (nom: keyof Saisie, maxLength: number) => ({
    valeur: saisie[nom] ?? "",
    // Replaces one field and keeps the others. The tax number's own handler is written after this
    // spread, so it overrides this one to store capitals.
    onChange: (valeur: string) => setSaisie({ ...saisie, [nom]: valeur }),
    maxLength,
  });
  const facultatif = traduire("Facultatif.");
  const { identifiant } = reglages.fiscalite;
  return (
    <Fenetre
      forme="panneau"
      taille="plein"
      icone={FileText}
      titre={traduire("Facture {numero}", { numero: ticket.numero })}
      description={traduire("Facture A4 de la vente, au nom du client.")}
      onFermer={onFermer}
      pied={
        <ActionsDocument
          papier={() => factureDe(ticket, saisie, reglages)}
          libelleImprimer={traduire("Imprimer la facture")}
          principal
          desactive={!saisie.nom.trim()}
        />
      }
    >
      <div className="grid gap-6 lg:grid-cols-[20rem_minmax(0,1fr)]">
        <div className="flex flex-col gap-4">
          <Champ libelle={traduire("Client")}>
            <SaisieTexte autoFocus {...champ("nom", 80)} />
          </Champ>
          <Champ libelle={traduire("Entreprise")} aide={facultatif}>
            <SaisieTexte {...champ("entreprise", 80)} />
          </Champ>
          <Champ libelle={traduire("{identifiant} du client", { identifiant })} aide={facultatif}>
            <SaisieTexte
              {...champ("niu", 20)}
              onChange={(niu) => setSaisie({ ...saisie, niu: niu.toUpperCase() })}
            />
          </Champ>
          <Champ libelle={traduire("Adresse")} aide={facultatif}>
            <SaisieTexte {...champ("adresse", 120)} />
          </Champ>
          <Champ libelle={traduire("Objet ou chantier")} aide={facultatif}>
            <SaisieTexte {...champ("objet", 80)} />
          </Champ>
        </div>
        <ApercuPage style={STYLE_DOCUMENT_A4} corps={apercu} className="max-lg:hidden" />
      </div>
    </Fenetre>
  );
}
