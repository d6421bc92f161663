/*
 * Creates or edits a client in one form, the presence of clientId deciding which. The stored
 * client fills the starting values, the sections edit them through the shared form object, and
 * checks run against the accounts currently in the store. Saving writes the client, reads the data
 * again and then replaces the form with the client's card.
 */
import { UserPen, UserPlus } from "lucide-react";
import { useStore } from "zustand";
import { useRole } from "@/core/access/session";
import { estResponsable } from "@/core/data/documents/roles";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { libelleIdentifiantFiscal } from "@/core/settings/reglagesEtablissement";
import { type CompteClient, comptesClients } from "@/domain/customers/comptesClients";
import {
  doutesFicheClient,
  type FicheSaisie,
  ficheSaisie,
  refusFicheClient,
} from "@/domain/customers/ficheSaisie";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import type { SuiteFenetre } from "../fenetres";
import { enregistrerFicheClient } from "./enregistrerFicheClient";
import { Bascule, CarteMessages, Coordonnees, CreditPrix, Identite } from "./SectionsFiche";

interface Proprietes extends SuiteFenetre {
  /** Without one: a new client. */
  clientId?: string;
}

export function FenetreSaisieClient({ clientId, onFermer, ouvrir }: Proprietes) {
  // Decides whether credit, prices and the insurer share can be changed in CreditPrix; the other
  // sections are open to anyone who reaches the form.
  const accorde = estResponsable(useRole());
  const compte = useStore(donneesLocales, (donnees) => comptesClients(donnees).get(clientId ?? ""));
  // Reads the store when called, not when rendered, so a check sees clients added since the form
  // opened. For a new client the id is built from the form's key: a key of ab12 gives client:ab12,
  // the same id that the save receives. The check and the save thus speak of the same client.
  const contexte = (cle = "") => ({
    comptes: comptesClients(donneesLocales.getState()),
    clientId: clientId ?? `client:${cle}`,
    identifiant: libelleIdentifiantFiscal(),
  });
  const formulaire = useFormulaire<FicheSaisie>({
    // Runs on the account found at that time; for a new client there is none, and ficheSaisie
    // receives undefined.
    depart: () => ficheSaisie(compte?.client),
    suivi: compte?.client,
    // Receives the key because it needs the final id of a new client, while avertir below works
    // without one.
    verifier: (saisie, cle) => refusFicheClient(saisie, contexte(cle)),
    avertir: (saisie) => doutesFicheClient(saisie, contexte()),
    // The order matters: the save yields the id, the data is read again, and the card opens on
    // that id last. A save that throws stops here, so neither the notice nor the card appears.
    enregistrer: async (saisie, cle) => {
      // Both ids are passed: the existing one, undefined for a new client, and the one made from
      // the key. The returned id is the one to open.
      const id = await enregistrerFicheClient(saisie, clientId, `client:${cle}`);
      notifier(clientId ? traduire("Fiche client enregistrée") : traduire("Client créé"), {
        detail: saisie.nom.trim(),
      });
      // The card that opens next reads the store.
      await relireDonnees();
      // Works for both cases, as a new client has its id by now.
      ouvrir({ genre: "fiche", clientId: id });
    },
  });
  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      titre={clientId ? traduire("Modifier la fiche client") : traduire("Nouveau client")}
      description={
        clientId ? compte?.client.nom : traduire("Seul le nom est obligatoire ; le reste peut attendre.")
      }
      icone={clientId ? UserPen : UserPlus}
      onFermer={onFermer}
      pied={<PiedFormulaire de={formulaire} onAnnuler={onFermer} />}
    >
      <CadreFormulaire de={formulaire} className="flex flex-col">
        <Identite de={formulaire} />
        <Coordonnees de={formulaire} />
        <CarteMessages de={formulaire} />
        <CreditPrix de={formulaire} accorde={accorde} assureur={!!compte?.client.assureur} />
        <SectionFormulaire titre={traduire("Note")}>
          <ChampDe
            de={formulaire}
            nom="note"
            libelle={traduire("Note pour l'équipe")}
            aide={traduire("Ce qui aide l'équipe : où le joindre, quand il règle d'habitude…")}
          >
            {(champ) => (
              <SaisieLongue {...champ} maxLength={200} placeholder={traduire("Ex. : règle en fin de mois")} />
            )}
          </ChampDe>
          {compte && <Activite de={formulaire} compte={compte} />}
        </SectionFormulaire>
      </CadreFormulaire>
    </Fenetre>
  );
}

/**
 * Shown for an existing account alone, since a new client has nothing to archive. The warning
 * needs the switch off and a balance other than 0. A positive du is owed by the client; a negative
 * one is credit in their favour, so −2,000 is negated and reads as 2,000 to their credit.
 */
function Activite({ de, compte: { client, du } }: { de: Formulaire<FicheSaisie>; compte: CompteClient }) {
  // Follows the value being edited, not the stored one, so the warning appears as soon as the
  // switch is turned off and before anything is saved.
  const actif = useValeurs(de, (valeurs) => valeurs.actif);
  return (
    <>
      <Bascule
        de={de}
        nom="actif"
        titre={traduire("Client actif")}
        aide={traduire("Un client archivé n'est plus proposé à l'encaissement ; son historique reste.")}
      />
      {!actif && du !== 0 && (
        <Encart ton="alerte" role="alert">
          {du > 0
            ? traduire("{nom} doit encore {du} : son ardoise restera visible parmi les clients archivés.", {
                nom: client.nom,
                du: formaterMontant(du),
              })
            : traduire("{nom} a {montant} à son crédit", {
                nom: client.nom,
                montant: formaterMontant(-du),
              })}
        </Encart>
      )}
    </>
  );
}
