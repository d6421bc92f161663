/*
 * Runs the page of an open till: its header and actions, the takings by payment mode, the expenses
 * to pay, the transactions and the closing card. The session's summary is computed once per render
 * by `bilanSession` and handed to the tiles, the list, the closing card and the windows, so they
 * all show the same figures. A single `fenetre` state decides which window is open, and each
 * window closes itself through `fermer` before the result is announced. The page can also show
 * another cashier's till, in which case its title changes and a warning appears.
 */
import { ArrowDownToLine, ArrowUpFromLine, NotebookPen, PackageOpen, Wallet } from "lucide-react";
import { useState } from "react";
import { aDroit } from "@/core/access/droits";
import { nomUtilisateur } from "@/core/access/roles";
import { useUtilisateur } from "@/core/access/session";
import type { Session } from "@/core/data/documents/caisse";
import { sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure, formaterMoment, jourLocal } from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase, montantSigne } from "@/core/settings/formats";
import { espacesInsecables } from "@/core/settings/montants";
import { LIBELLES_MODES, moyensPaiement } from "@/core/settings/moyensPaiement";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { ticketDirectDisponible } from "@/devices/output/reglagesMateriel";
import { soldesOuvertureSession } from "@/domain/payments/canaux";
import { MODES_ENCAISSEMENT, modesPaiementActifs } from "@/domain/payments/modesPaiement";
import { emballagesConsignes } from "@/domain/stock/emballages";
import { type BilanSession, bilanSession } from "@/domain/till/bilanSession";
import { texteSoldes } from "@/domain/till/comptageTiroir";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { EntetePage } from "@/ui/blocks/Entetes";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { Pastille } from "@/ui/blocks/Pastille";
import { ICONES_MODES } from "@/ui/theme/icones";
import { annoncerConsigne, annoncerMouvement } from "./bonCaisse";
import { CarteCloture } from "./CarteCloture";
import { DepensesAPayer } from "./DepensesAPayer";
import { FenetreConsigne } from "./FenetreConsigne";
import { FenetreMouvementEspeces } from "./FenetreMouvementEspeces";
import { ListeTransactionsCaisse } from "./ListeTransactionsCaisse";

interface Proprietes {
  session: Session;
  /**
   * Passed straight to the closing card, which decides when to call it.
   */
  onCloturee: () => void;
}

/** An open till: what it took, cash in and out, and its closing. */
export function SessionCaisse({ session, onCloturee }: Proprietes) {
  const utilisateur = useUtilisateur();
  const donnees = useListes();
  const { tresorerie, monnaie } = useReglagesCourants();
  // Whether a ticket can be printed directly on this device. `annoncerMouvement` uses it to choose
  // between printing the voucher at once and giving the notice alone.
  const imprimer = ticketDirectDisponible();
  // One value for three windows, so two of them can never be open together. Undefined means none
  // is open.
  const [fenetre, setFenetre] = useState<"entree" | "sortie" | "consigne">();
  const fermer = () => setFenetre(undefined);

  // Recomputed from the current lists at each render, so the summary follows any payment or
  // movement that reaches them.
  const bilan = bilanSession(donnees, session);
  // The empty object covers the case where no user is known: both `moi` and `role` are then
  // undefined.
  const { _id: moi, role } = utilisateur ?? {};
  // Putting cash in and taking it out are separate rights, and each shows its own button. Either
  // one is enough for the deposit button, which also needs at least one returnable packaging in
  // the data.
  const droits = { entree: aDroit(role, "caisse.entree"), sortie: aDroit(role, "caisse.sortie") };
  // The opening balances in words. When the text is empty, that part of the subtitle is left out.
  const soldes = texteSoldes(soldesOuvertureSession(session), moyensPaiement(tresorerie), monnaie);
  // Compares the till's cashier with the current user. It picks the title and shows the warning to
  // make sure the cashier has stopped taking payments before someone else closes the till.
  const mienne = session.caissierId === moi;
  const nom = nomUtilisateur(donnees, session.caissierId);
  const fond = montantDansPhrase(session.fondInitial);
  // Leaves "entree", "sortie" or undefined. Removing "consigne" here narrows the type for
  // `FenetreMouvementEspeces` and keeps that window shut while the deposit window is open.
  const sens = fenetre === "consigne" ? undefined : fenetre;

  // The subtitle gives only the time when the till was opened today, and the full date otherwise,
  // so a till left open overnight can be recognised. Today is read from the server's clock, not
  // the device's.
  return (
    <div className="flex flex-col gap-4 p-4 sm:p-5 serre:gap-3 serre:py-3">
      <EntetePage
        titre={mienne ? traduire("Ma caisse") : traduire("Caisse de {nom}", { nom })}
        sousTitre={joindre(
          jourLocal(session.creeLe) === jourLocal(maintenantServeur())
            ? traduire("Ouverte à {heure} · fond initial {montant}", {
                heure: formaterHeure(session.creeLe),
                montant: fond,
              })
            : traduire("Ouverte le {date} · fond initial {montant}", {
                date: espacesInsecables(formaterMoment(session.creeLe)),
                montant: fond,
              }),
          soldes && traduire("{soldes} à l’ouverture", { soldes }),
        )}
        actions={
          <>
            {droits.entree && (
              <Bouton icone={ArrowDownToLine} onClick={() => setFenetre("entree")}>
                {traduire("Entrée d'espèces")}
              </Bouton>
            )}
            {droits.sortie && (
              <Bouton icone={ArrowUpFromLine} onClick={() => setFenetre("sortie")}>
                {traduire("Sortie d'espèces")}
              </Bouton>
            )}
            {(droits.entree || droits.sortie) && emballagesConsignes(donnees).length > 0 && (
              <Bouton icone={PackageOpen} onClick={() => setFenetre("consigne")}>
                {traduire("Consignes")}
              </Bouton>
            )}
            <Pastille ton="succes" point className="max-sm:hidden">
              {traduire("Session ouverte")}
            </Pastille>
          </>
        }
      />
      {!mienne && (
        <Encart ton="alerte">
          {traduire("Avant de fermer, assurez-vous que {nom} n’encaisse plus, et comptez son tiroir.", {
            nom,
          })}
        </Encart>
      )}
      <Tuiles bilan={bilan} />
      <DepensesAPayer sessionId={session._id} />
      <div className="grid items-start gap-4 xl:grid-cols-[minmax(0,1fr)_27rem]">
        <ListeTransactionsCaisse bilan={bilan} />
        {/* On a phone, a whole evening of payments would stand before it. */}
        <div className="min-w-0 max-xl:order-first">
          <CarteCloture bilan={bilan} onCloturee={onCloturee} />
        </div>
      </div>
      {sens && (
        <FenetreMouvementEspeces
          sens={sens}
          bilan={bilan}
          onFermer={fermer}
          onEnregistre={(mouvement) => {
            fermer();
            // The movement kept its direction, so the notice and the voucher are worded from the
            // document itself and not from the window's state, which has just been cleared.
            annoncerMouvement(mouvement, imprimer);
          }}
        />
      )}
      {fenetre === "consigne" && (
        <FenetreConsigne
          bilan={bilan}
          onFermer={fermer}
          onEnregistre={(mouvement) => {
            // A deposit gets a notice only: `annoncerConsigne` prints no voucher, so `imprimer` is
            // not needed here.
            fermer();
            annoncerConsigne(mouvement);
          }}
        />
      )}
    </div>
  );
}

/**
 * The row of figures at the top: one tile per payment mode, then what went on account, then the
 * total taken.
 */
function Tuiles({ bilan }: { bilan: BilanSession }) {
  const { modes, nombres, rembourse, nbRetours, ardoises, prepayes, ardoisesReglees, encaisse } = bilan;
  const actifs = modesPaiementActifs(useReglagesCourants().tresorerie);
  // Shows the modes active in the settings, plus any inactive one that has takings. A mode
  // switched off during the session after taking 5 200 thus keeps its tile, and the tiles still
  // account for the total. Filtering `MODES_ENCAISSEMENT` keeps its fixed order.
  const affiches = MODES_ENCAISSEMENT.filter((mode) => actifs.includes(mode) || modes[mode] > 0);
  // The tile has room for one detail, so the first case that applies wins: prepaid amounts, then
  // settled accounts, then the plain explanation. When both amounts are above 0, only the prepaid
  // one is shown.
  const detailArdoise = () => {
    if (prepayes > 0)
      return traduire("{montant} payés avec la carte prépayée ou l’acompte", {
        montant: formaterMontant(prepayes),
      });
    if (ardoisesReglees > 0)
      return traduire("{montant} d'ardoises réglées", { montant: formaterMontant(ardoisesReglees) });
    return traduire("Non encaissé : dû par les clients");
  };
  // Once there are returns, the total's detail shows the refunds over all modes as a negative
  // amount with their count, in place of the number of transactions. Two refunds of 5 200, one in
  // cash and one by mobile money, give -10 400 and a count of 2.
  return (
    <BandeauChiffres libelle={traduire("Encaissements")}>
      {affiches.map((mode) => (
        <Indicateur
          key={mode}
          libelle={LIBELLES_MODES[mode]}
          icone={ICONES_MODES[mode]}
          valeur={formaterMontant(modes[mode])}
          detail={traduirePluriel(nombres[mode], "{n} paiement", "{n} paiements")}
        />
      ))}
      <Indicateur
        libelle={traduire("Mis sur ardoise")}
        icone={NotebookPen}
        valeur={formaterMontant(ardoises)}
        detail={detailArdoise()}
      />
      <Indicateur
        accent
        libelle={traduire("Total encaissé")}
        icone={Wallet}
        valeur={formaterMontant(encaisse)}
        detail={
          nbRetours > 0
            ? joindre(
                montantSigne(-sommeDe(MODES_ENCAISSEMENT, (mode) => rembourse[mode])),
                traduire("Retours remboursés ({n})", { n: nbRetours }),
              )
            : traduirePluriel(
                sommeDe(MODES_ENCAISSEMENT, (mode) => nombres[mode]),
                "{n} transaction",
                "{n} transactions",
              )
        }
      />
    </BandeauChiffres>
  );
}
