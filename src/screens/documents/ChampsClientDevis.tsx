import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { memeNom } from "@/core/settings/textes";
import { contextePrix } from "@/dialogs/articles/contextePrix";
import { repertoire } from "@/dialogs/customers/ChampsClient";
import { type ClientDeCompte, comptesClients } from "@/domain/customers/comptesClients";
import { type DevisSaisi, reprendreClient } from "@/domain/documents/devisSaisi";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { useValeurs } from "@/ui/forms/useFormulaire";

interface Proprietes {
  de: Formulaire<DevisSaisi>;
  /** The client is named: the articles come next. */
  onSuite: () => void;
}

const clientConnu = ({ connu }: DevisSaisi): ClientDeCompte | undefined =>
  comptesClients(donneesLocales.getState()).get(connu.clientId ?? "")?.client;

/** The level of prices of the client whom the quote names. */
export const tarifDevis = (saisi: DevisSaisi) => clientConnu(saisi)?.tarif;

/** Who the quote is for. A name is looked for once it is whole: one that begins like it must leave nothing behind. */
export function ChampsClientDevis({ de, onSuite }: Proprietes) {
  const { propositions } = repertoire(useStore(donneesLocales, comptesClients));
  const { fiscalite } = useReglagesCourants();
  const tarif = useValeurs(de, tarifDevis);
  const chercher = (choisi?: string) => {
    const saisi = de.etat.getState().valeurs;
    if (!choisi && memeNom(saisi.nom, saisi.connu.nom)) return;
    const clientId = choisi ?? propositions.find(({ libelle }) => memeNom(libelle, saisi.nom))?.id;
    const client = clientId ? comptesClients(donneesLocales.getState()).get(clientId)?.client : undefined;
    de.changer(reprendreClient(saisi, client, clientConnu(saisi), contextePrix()));
  };
  return (
    <div className="grid grid-cols-2 gap-4">
      <ChampDe
        de={de}
        nom="nom"
        libelle={traduire("Client")}
        aide={tarif && traduire("Prix professionnels du client appliqués.")}
        className="col-span-2"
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
              // Not the whole form: a new quote goes on with its articles.
              evenement.preventDefault();
              onSuite();
            }}
          >
            <SaisieProposee
              autoFocus={!valeur}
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
      <ChampDe de={de} nom="telephone" libelle={traduire("Téléphone")}>
        {(champ) => <SaisieTelephone {...champ} />}
      </ChampDe>
      <ChampDe de={de} nom="objet" libelle={traduire("Objet ou chantier")}>
        {(champ) => <SaisieTexte {...champ} maxLength={80} placeholder={traduire("Ex. : Villa à Odza")} />}
      </ChampDe>
      <ChampDe de={de} nom="entreprise" libelle={traduire("Entreprise")}>
        {(champ) => <SaisieTexte {...champ} maxLength={80} />}
      </ChampDe>
      <ChampDe
        de={de}
        nom="niu"
        libelle={traduire("{identifiant} du client", { identifiant: fiscalite.identifiant })}
      >
        {({ valeur, onChange }) => (
          <SaisieTexte valeur={valeur} onChange={(niu) => onChange(niu.toUpperCase())} maxLength={20} />
        )}
      </ChampDe>
      <ChampDe de={de} nom="adresse" libelle={traduire("Adresse")} className="col-span-2">
        {(champ) => <SaisieTexte {...champ} maxLength={120} />}
      </ChampDe>
    </div>
  );
}
