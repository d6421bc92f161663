/*
 * Shows one purchase order in a side panel: progress, ordered lines, planned amount, printable
 * sheet and the message for the supplier. The state of the order is derived from the lists and
 * passed down, so that the parts agree on status and quantities. A footer button can set a closure
 * reason, which swaps the panel for the confirmation window; going back clears the reason, and a
 * completed closure closes everything.
 */
import { ClipboardList, Copy } from "lucide-react";
import { type ReactNode, useState } from "react";
import { nomUtilisateur, voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte, formaterDate, jourCourant } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { ficheNommee } from "@/domain/catalogue/nomFournisseur";
import {
  bonOuvert,
  bonsCommande,
  CANAUX_ENVOI_BON,
  type EtatBonCommande,
} from "@/domain/purchasing/bonsCommande";
import { jourLivraison, messageBonCommande } from "@/domain/purchasing/messageBon";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import type { SuiteFenetre } from "../fenetres";
import { ActionsBon } from "./ActionsBon";
import { type CloturePossible, FenetreCloturerBon } from "./FenetreCloturerBon";
import { LignesCommandees } from "./LignesCommandees";
import { PapierBon } from "./PapierBon";
import { PastilleBonCommande } from "./TableauBons";

/** One order: what was asked for, what came, and what is left to do. */
export function FenetreBonCommande({ bonId, onFermer, ouvrir }: SuiteFenetre & { bonId: string }) {
  // One answer for the unit costs in the lines, the planned amount and the prices on the printed
  // sheet, so that a cost hidden in one place doesn't show in another.
  const couts = voitCouts(useRole());
  const etablissement = useReglagesCourants();
  const donnees = useListes();
  // The function itself is passed, so React calls it once, at mount: a window left open past
  // midnight keeps the day it was opened on.
  const [aujourdhui] = useState(jourCourant);
  const [cloture, setCloture] = useState<CloturePossible>();
  const etat = bonsCommande(donnees, aujourdhui).get(bonId);
  // An id that the lists don't hold shows nothing. This return has to stay below the hooks,
  // because React needs the same hooks in the same order on each render.
  if (!etat) return null;
  const { bon, statut, montant } = etat;
  // Comes after the state lookup because the wording of the confirmation depends on the order's
  // status. The reason lives in this component, so clearing it is enough to bring the panel back.
  if (cloture)
    return (
      <FenetreCloturerBon
        etat={etat}
        motif={cloture}
        onRetour={() => setCloture(undefined)}
        onCloture={onFermer}
      />
    );
  // Shared by the message, the table and the sheet, which look up article names and units by id.
  const articles = indexerParId(donnees.articles);
  const message = messageBonCommande(bon, articles, etablissement);
  // The id on the order is tried first; the name is the fallback when there is no id or when it
  // matches no record. The result can still be undefined, which the sheet accepts.
  const fournisseur =
    indexerParId(donnees.fournisseurs).get(bon.fournisseurId ?? "") ??
    ficheNommee(donnees.fournisseurs, bon.fournisseur);
  // The number on the order goes before the one on the supplier's record, so editing the record
  // doesn't change where an order with its own number is sent. With neither, the hint under the
  // message appears as long as the order is open.
  const telephone = bon.telephone ?? fournisseur?.telephone;
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      icone={ClipboardList}
      titre={traduire("Bon {numero}", { numero: bon.numero })}
      description={joindre(
        bon.fournisseur,
        traduire("commandé le {date} par {nom}", {
          date: formaterDate(bon.creeLe, { day: "numeric", month: "long" }),
          nom: nomUtilisateur(donnees, bon.parId),
        }),
      )}
      onFermer={onFermer}
      pied={<ActionsBon {...{ etat, message, telephone, ouvrir }} onCloturer={setCloture} />}
    >
      <div className="flex flex-col gap-5">
        <Avancement {...etat} />
        {statut === "brouillon" && (
          <Encart>
            {traduire(
              "Brouillon : vérifiez les articles et les quantités, puis envoyez-le au fournisseur par WhatsApp, en PDF, ou marquez-le comme envoyé s’il a été commandé par téléphone.",
            )}
          </Encart>
        )}
        <CadreCarte className="overflow-clip">
          <LignesCommandees etat={etat} articles={articles} couts={couts} />
        </CadreCarte>
        {couts && montant > 0 && (
          <p className="text-right text-petit text-encre-2">
            {traduire("Montant prévu :")}{" "}
            <strong className="chiffres text-encre">{formaterMontant(montant)}</strong>
          </p>
        )}
        <PapierBon {...{ etat, articles, fournisseur, telephone, couts }} />
        <Message
          texte={message}
          aide={
            !telephone &&
            bonOuvert(etat) &&
            traduire("Sans numéro enregistré, WhatsApp vous laissera choisir le contact.")
          }
        />
      </div>
    </Fenetre>
  );
}

/**
 * Handles its own failure, which is why the button can start it with void and leave the promise
 * alone.
 */
async function copier(texte: string): Promise<void> {
  try {
    // The browser can refuse access to the clipboard, so success is announced after the write has
    // gone through, never before.
    await navigator.clipboard.writeText(texte);
    notifier(traduire("Message copié"));
  } catch {
    notifier(traduire("Copie impossible"), { ton: "erreur" });
  }
}

/** What WhatsApp sends; another way takes it from here. */
const Message = ({ texte, aide }: { texte: string; aide: ReactNode }) => (
  <section>
    <div className="flex items-center justify-between gap-2">
      <h3 className="text-titre font-semibold">{traduire("Message au fournisseur")}</h3>
      <BoutonIcone icone={Copy} libelle={traduire("Copier le message")} onClick={() => void copier(texte)} />
    </div>
    <p className="rounded-xl bg-surface-2 px-4 py-3 text-petit wrap-anywhere whitespace-pre-wrap">{texte}</p>
    {aide && <p className="mt-2 text-xs text-encre-3">{aide}</p>}
  </section>
);

/**
 * Sending and wished delivery date are both optional, and each is left out when the order has
 * none. The channel is held as a key, and CANAUX_ENVOI_BON gives the label shown beside the date.
 */
const Avancement = ({ bon, statut, retard, envoi }: EtatBonCommande) => (
  <div className="flex flex-wrap items-center gap-x-4 gap-y-2 text-petit text-encre-2">
    <PastilleBonCommande statut={statut} retard={retard} />
    {envoi && (
      <span>
        {joindre(
          traduire("Envoyé le {date}", { date: dateHeureCourte(envoi.creeLe) }),
          CANAUX_ENVOI_BON[envoi.canal],
        )}
      </span>
    )}
    {bon.livraison && (
      <span>{traduire("Livraison souhaitée le {date}", { date: jourLivraison(bon.livraison) })}</span>
    )}
  </div>
);
