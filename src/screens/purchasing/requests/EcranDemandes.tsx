/*
 * Builds the requests page in two versions, chosen by the right to order. Those who hold it see
 * what awaits a decision, what is to be ordered, approved expenses to pay and recent history;
 * others see only their own recent requests. The blocks all start from one list of request states,
 * filtered differently for each. The button for a new request depends on a separate right, so it
 * can appear in either version.
 */
import { ClipboardCheck, ClipboardPen, HandCoins, History, Plus } from "lucide-react";
import { type ReactNode, useState } from "react";
import { aDroit } from "@/core/access/droits";
import { useUtilisateur } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { JOUR_MS } from "@/core/settings/jours";
import { FenetreDemandeGerant } from "@/dialogs/purchasing/FenetreDemandeGerant";
import {
  depensesValideesAPayer,
  type EtatDemandeAchat,
  etatsDemandesAchat,
} from "@/domain/purchasing/demandesAchat";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte, EntetePage } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import type { Icone } from "@/ui/theme/classes";
import { ACommander } from "./ACommander";
import { ATraiter } from "./ATraiter";
import { LigneDemande } from "./LigneDemande";

/**
 * The heading of the treated requests also says 30 days in words, so the two must change together.
 */
const DUREE_SUIVI_MS = 30 * JOUR_MS;

/** What the staff asks for: to decide, to order and to pay for a manager, one's own requests for the others. */
export function EcranDemandes() {
  const utilisateur = useUtilisateur();
  const etats = etatsDemandesAchat(useListes());
  // ISO strings in UTC sort in time order, which lets the filter below compare creeLe with this
  // limit as plain text. The limit moves forward as useMaintenant gives a later time.
  const debut = new Date(useMaintenant(60_000) - DUREE_SUIVI_MS).toISOString();
  const [nouvelle, setNouvelle] = useState(false);
  const decide = aDroit(utilisateur?.role, "stock.commande");
  // Only the history and one's own requests use this shorter list. Waiting requests are taken from
  // the full one, so a request created 45 days ago and still unanswered stays there to be decided.
  const recentes = etats.filter(({ demande }) => demande.creeLe >= debut);
  const aPayer = depensesValideesAPayer(etats);

  // The new request window is mounted only while open, so it starts afresh each time. A user
  // without a post gives it an undefined station.
  return (
    <div className="mx-auto flex max-w-5xl flex-col gap-4 p-4 sm:p-5">
      <EntetePage
        titre={traduire("Demandes")}
        sousTitre={
          decide
            ? traduire("Achats et dépenses demandés par le personnel")
            : traduire("Vos demandes d’achats et de dépenses au gérant")
        }
        actions={
          aDroit(utilisateur?.role, "achats.demander") && (
            <Bouton variante="principal" icone={Plus} onClick={() => setNouvelle(true)}>
              {traduire("Nouvelle demande")}
            </Bouton>
          )
        }
      />
      {decide ? (
        <>
          <ATraiter etats={etats.filter(({ statut }) => statut === "attente")} />
          <ACommander etats={etats} />
          {aPayer.length > 0 && (
            <Demandes
              icone={HandCoins}
              titre={traduire("Dépenses à payer")}
              sousTitre={traduire("La caisse les paie depuis « Caisse », sans autre code")}
              etats={aPayer}
            />
          )}
          <Demandes
            icone={History}
            titre={traduire("Traitées ces 30 derniers jours")}
            etats={recentes.filter(({ statut }) => statut !== "attente")}
            vide={<EtatVide icone={ClipboardCheck} titre={traduire("Aucune demande traitée")} />}
          />
        </>
      ) : (
        <Demandes
          icone={ClipboardPen}
          titre={traduire("Mes demandes")}
          etats={recentes.filter(({ demande }) => demande.parId === utilisateur?._id)}
          vide={
            <EtatVide
              icone={ClipboardPen}
              titre={traduire("Aucune demande")}
              description={traduire("Tabac, charbon, boissons, ou une dépense : envoyez-la au gérant.")}
            />
          }
        />
      )}
      {nouvelle && (
        <FenetreDemandeGerant station={utilisateur?.postes?.[0]} onFermer={() => setNouvelle(false)} />
      )}
    </div>
  );
}

interface Proprietes {
  icone: Icone;
  titre: string;
  sousTitre?: string;
  etats: readonly EtatDemandeAchat[];
  /**
   * Takes the place of the rows when the list is empty. The expenses block gives none, because it
   * is drawn only when it has entries.
   */
  vide?: ReactNode;
}

/** Requests to read only. */
function Demandes({ etats, vide, ...entete }: Proprietes) {
  // Only debut is drawn as rows, followed by suite; the test for an empty list looks at the whole
  // of etats.
  const { debut, suite } = useListeProgressive(etats);
  return (
    <CadreCarte>
      <EnteteCarte {...entete} />
      {etats.length ? (
        <ul className="divide-y divide-trait">
          {debut.map((etat) => (
            <LigneDemande key={etat.demande._id} etat={etat} />
          ))}
          {suite}
        </ul>
      ) : (
        vide
      )}
    </CadreCarte>
  );
}
