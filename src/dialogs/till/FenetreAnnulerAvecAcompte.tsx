/*
 * Asks for a reason to cancel an order and, if something was paid on it, whether that deposit is
 * kept or given back. What was paid is worked out from the local lists and split into money, which
 * goes out through the till, and shares that return to client accounts. The choices live in local
 * state; `refus` tests them against the store, once as the check of the reason window and again
 * just before the write. The write, the notification and the closing then follow in that order.
 */
import { Ban } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { refusAttente } from "@/core/data/retour";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { type TexteStocke, traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { FenetreMotif } from "@/dialogs/approval/FenetreMotif";
import { comptesClients } from "@/domain/customers/comptesClients";
import { partCommande } from "@/domain/orders/partCommande";
import type { CanalMobile } from "@/domain/payments/canaux";
import { Encart } from "@/ui/blocks/Encart";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { AvisCaisse } from "./AvecCaisse";
import {
  type AcompteRecu,
  type AnnulationAcompte,
  acompteRecu,
  annulerAvecAcompte,
  tirerIds,
} from "./annulerAvecAcompte";
import { ChoixOperateurTransfert } from "./ChoixOperateurTransfert";
import { refusRemboursement } from "./enregistrerRetourTicket";

/**
 * The picked fields are not read one by one: they are gathered in `annulation` and handed on whole
 * to `annulerAvecAcompte`.
 */
interface Proprietes
  extends Pick<AnnulationAcompte, "commandeId" | "reference" | "libelleAcompte" | "motifLigne" | "apres"> {
  titre: string;
  /** Who paid. */
  client: string;
  motifs: readonly TexteStocke[];
  /** When the shop keeps a deposit. */
  regle: string;
  /** Said when nothing was paid. */
  sansAcompte: string;
  /** `verse`: what was paid on the order, if anything was. */
  notification: (rendu: boolean, verse: string | undefined) => { titre: string; detail: string };
  onFermer: () => void;
}

/** Cancels an order on which the client has paid something: the deposit is kept or given back. */
export function FenetreAnnulerAvecAcompte({
  titre,
  client,
  motifs,
  regle,
  sansAcompte,
  notification,
  onFermer,
  ...annulation
}: Proprietes) {
  const donnees = useListes();
  // `tirerIds` is passed, not called, so React draws the ids once per opened window. A second try
  // after a failure reuses them, and what the first try wrote can be recognised.
  const [ids] = useState(tirerIds);
  const [rendu, setRendu] = useState(false);
  const [mode, setMode] = useState<"especes" | "momo">("especes");
  const [operateur, setOperateur] = useState<CanalMobile>();

  const { commandeId } = annulation;
  // Follows the lists at each render, for display. The check in `refus` works the figures out
  // again from the store.
  const acompte = acompteRecu(donnees, commandeId, ids);
  const paye = acompte.total;
  const verse = paye > 0;
  const { net } = partCommande(donnees, commandeId);

  const refus = () => {
    // Read from the store at the time of the call, since the lists of the last render may be
    // behind by then.
    const etat = donneesLocales.getState();
    const dejaRendu = etat.retours.some(ids.estRetour);
    const { argent } = acompteRecu(etat, commandeId, ids);
    // The till matters only when money has to leave it. Nothing is refused if nothing was paid, if
    // the deposit is kept, if it all goes back to accounts, or if a return under these ids is
    // already stored, which lets a second try go on to the end.
    if (!verse || !rendu || !argent || dejaRendu) return;
    return (
      refusAttente() ??
      refusRemboursement(
        etat,
        auteurCourant(),
        { montant: argent, mode, operateur },
        {
          sansCaisse: sansCaisse(),
          sansEspeces: traduire(
            "Le tiroir ne contient pas assez d’espèces : rendez l’acompte par Mobile Money.",
          ),
        },
      )
    );
  };

  // The amount is what was paid, or the net of the order if nothing was. With 4 000 paid on a net
  // of 10 000, `montant` is 4 000 and `total` 10 000; with 10 000 paid, or nothing, `total` stays
  // undefined.
  return (
    <FenetreMotif
      titre={titre}
      icone={Ban}
      danger
      accord="responsable"
      montant={paye || net}
      total={verse && paye < net ? net : undefined}
      motifs={motifs}
      verifier={refus}
      onValide={async (motif, valideParId) => {
        // The drawer may have paid while a manager was fetched.
        const tardif = refus();
        // Throwing stops here, before anything is written, and leaves the window open because
        // `onFermer` is not reached.
        if (tardif) throw new Error(tardif);
        // `rendu` counts only along with a payment, so an order without a deposit is never sent as
        // refunded.
        const choix = { rendu: verse && rendu, mode, operateur, motif, parId: auteurCourant(), valideParId };
        await annulerAvecAcompte({ ...annulation, ...choix }, ids);
        const { titre: fait, detail } = notification(choix.rendu, verse ? formaterMontant(paye) : undefined);
        notifier(fait, { detail });
        // Reached only once the write has succeeded.
        onFermer();
      }}
      onFermer={onFermer}
    >
      {verse ? (
        <>
          <Encart ton="alerte">
            {traduire("{client} a déjà versé {montant}.", { client, montant: formaterMontant(paye) })}
          </Encart>
          <GroupeChoix
            libelle={traduire("Acompte")}
            valeur={rendu ? "rendu" : "conserve"}
            onChoisir={(choix) => setRendu(choix === "rendu")}
            className="sm:grid-cols-2"
            options={[
              { id: "conserve", libelle: traduire("L’acompte est conservé"), detail: regle },
              {
                id: "rendu",
                libelle: traduire("L’acompte est rendu"),
                detail: traduire("Remboursé en caisse ; retiré du chiffre d’affaires."),
              },
            ]}
          />
          {rendu && (
            <>
              <RetourSurCompte acompte={acompte} />
              {acompte.argent > 0 && (
                <GroupeChoix
                  libelle={traduire("Rendu par")}
                  valeur={mode}
                  onChoisir={setMode}
                  options={[
                    { id: "especes", libelle: LIBELLES_MODES.especes },
                    { id: "momo", libelle: LIBELLES_MODES.momo },
                  ]}
                />
              )}
              {acompte.argent > 0 && <AvisCaisse>{sansCaisse()}</AvisCaisse>}
              {acompte.argent > 0 && mode === "momo" && (
                <ChoixOperateurTransfert valeur={operateur} onChange={setOperateur} />
              )}
            </>
          )}
        </>
      ) : (
        <Encart ton="info">{sansAcompte}</Encart>
      )}
    </FenetreMotif>
  );
}

/**
 * A function and not a constant, so the text is translated when it is shown or checked.
 */
const sansCaisse = () => traduire("Ouvrez votre caisse pour rendre l’acompte.");

/** Only money that was received goes out of the till. */
function RetourSurCompte({ acompte }: { acompte: AcompteRecu }) {
  // Gives the names for the account ids; an id without an account falls back to a generic word.
  const clients = useStore(donneesLocales, comptesClients);
  // The money line below only serves to complete the account lines. With 2 000 back to an account
  // and 3 000 in money, both are said; with money alone, this notice is left out.
  if (!acompte.comptes.length) return null;
  return (
    <Encart ton="info">
      {acompte.comptes.map(([clientId, montant]) => (
        <p key={clientId}>
          {traduire("{montant} reviennent sur le compte de {client}, sans sortir de la caisse.", {
            montant: montantDansPhrase(montant),
            client: clients.get(clientId)?.client.nom ?? traduire("Client"),
          })}
        </p>
      ))}
      {acompte.argent > 0 && (
        <p>{traduire("À rendre en argent : {montant}.", { montant: montantDansPhrase(acompte.argent) })}</p>
      )}
    </Encart>
  );
}
