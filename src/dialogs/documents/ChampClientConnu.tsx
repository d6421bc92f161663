import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { memeNom } from "@/core/settings/textes";
import { contextePrix } from "@/dialogs/articles/contextePrix";
import { repertoire } from "@/dialogs/customers/ChampsClient";
import { type ClientDeCompte, comptesClients } from "@/domain/customers/comptesClients";
import { type ClientSaisi, type LignesSaisies, reprendreClient } from "@/domain/documents/devisSaisi";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { useValeurs } from "@/ui/forms/useFormulaire";

const clientConnu = ({ connu }: LignesSaisies): ClientDeCompte | undefined =>
  comptesClients(donneesLocales.getState()).get(connu.clientId ?? "")?.client;

/** The level of prices of the client whom a form names. */
export const tarifClient = (saisi: LignesSaisies) => clientConnu(saisi)?.tarif;

interface Proprietes {
  de: Formulaire<ClientSaisi>;
  /** The client is named: what comes next. */
  onSuite: () => void;
  /** Begins there, when nobody is named yet. */
  autoFocus?: boolean;
  className?: string;
}

/**
 * The name of a client, who brings their details and their prices. It is looked for once it is whole: one that begins like
 * it must leave nothing behind.
 */
export function ChampClientConnu({ de, onSuite, autoFocus = true, className }: Proprietes) {
  const { propositions } = repertoire(useStore(donneesLocales, comptesClients));
  const tarif = useValeurs(de, tarifClient);
  const chercher = (choisi?: string) => {
    const saisi = de.etat.getState().valeurs;
    if (!choisi && memeNom(saisi.nom, saisi.connu.nom)) return;
    const clientId = choisi ?? propositions.find(({ libelle }) => memeNom(libelle, saisi.nom))?.id;
    const client = clientId ? comptesClients(donneesLocales.getState()).get(clientId)?.client : undefined;
    de.changer(reprendreClient(saisi, client, clientConnu(saisi), contextePrix()));
  };
  return (
    <ChampDe
      de={de}
      nom="nom"
      libelle={traduire("Client")}
      aide={tarif && traduire("Prix professionnels du client appliqués.")}
      className={className}
    >
      {({ valeur }) => (
        // biome-ignore lint/a11y/noStaticElementInteractions: only follows the keys of its field
        <span
          onBlur={() => chercher()}
          onKeyDown={(evenement) => {
            if (evenement.key !== "Enter") return;
            chercher();
            if (evenement.defaultPrevented || !valeur.trim() || de.etat.getState().valeurs.lignes.length)
              return;
            // Not the whole form: a new one goes on with what is still missing.
            evenement.preventDefault();
            onSuite();
          }}
        >
          <SaisieProposee
            autoFocus={autoFocus && !valeur}
            maxLength={80}
            propositions={propositions}
            valeur={valeur}
            onChange={(nom, choisi) => {
              de.changer({ nom });
              if (choisi) chercher(choisi.id);
            }}
          />
        </span>
      )}
    </ChampDe>
  );
}
