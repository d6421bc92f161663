import { Check, LockKeyhole } from "lucide-react";
import { useEffect, useState } from "react";
import { aDroit } from "@/core/access/droits";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { DialogueOuvertureCaisse } from "@/dialogs/till/DialogueOuvertureCaisse";
import { estVenteComptoir } from "@/domain/orders/commandes";
import { emporterDeCommande } from "@/domain/orders/emporter";
import { libelleTableCommande, nomApresTable } from "@/domain/orders/libellesCommandes";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { Bouton } from "@/ui/blocks/Bouton";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { classes } from "@/ui/theme/classes";
import { ComplementMinimum } from "./ComplementMinimum";
import { PanneauFidelitePaiement } from "./PanneauFidelitePaiement";
import { PanneauTiersPayant } from "./PanneauTiersPayant";
import { ResumeAddition } from "./ResumeAddition";
import { ResumeArticlesEncaissement } from "./ResumeArticlesEncaissement";
import { SaisiePaiement } from "./SaisiePaiement";
import { ApprobationArdoise, OffreCredit } from "./SectionArdoise";
import { type EtatEncaissement, type ProprietesEncaissement, useEncaissement } from "./useEncaissement";
import { useToucheEntree } from "./useToucheEntree";

/** Takes the payment of a bill. Whatever happens to the till meanwhile, a payment under way keeps its form. */
export function DialogueEncaissement(proprietes: ProprietesEncaissement) {
  const utilisateur = sessionUtilisateur((session) => session.utilisateur);
  const ouverte = donneesLocales((donnees) =>
    utilisateur ? sessionOuverte(donnees, utilisateur._id) : undefined,
  );
  const [derniere, setDerniere] = useState(ouverte);
  const [retenue, setRetenue] = useState(false);
  if (ouverte && ouverte !== derniere) setDerniere(ouverte);

  const session = ouverte ?? (retenue ? derniere : undefined);
  if (!utilisateur || !session)
    return <CaisseFermee role={utilisateur?.role} onFermer={proprietes.onFermer} />;
  return (
    <FenetreEncaissement {...proprietes} utilisateur={utilisateur} session={session} onRetenir={setRetenue} />
  );
}

function CaisseFermee({ role, onFermer }: { role?: string; onFermer: () => void }) {
  const [ouverture, setOuverture] = useState(false);
  const peutOuvrir = aDroit(role, "caisse.session");
  return (
    <>
      <Fenetre titre={traduire("Encaisser")} onFermer={onFermer}>
        <EtatVide
          icone={LockKeyhole}
          titre={traduire("Votre caisse est fermée")}
          description={
            peutOuvrir
              ? traduire("Ouvrez votre caisse en comptant le fond de tiroir avant d'encaisser.")
              : traduire(
                  "Votre rôle n’ouvre pas de caisse : demandez à un caissier d’encaisser, ou au propriétaire d’accorder « Ouvrir et clôturer sa caisse ».",
                )
          }
          action={
            peutOuvrir && (
              <Bouton variante="principal" onClick={() => setOuverture(true)}>
                {traduire("Ouvrir ma caisse")}
              </Bouton>
            )
          }
        />
      </Fenetre>
      {ouverture && <DialogueOuvertureCaisse onFermer={() => setOuverture(false)} />}
    </>
  );
}

interface ProprietesFenetre extends ProprietesEncaissement {
  utilisateur: Utilisateur;
  session: Session;
  /** Something is under way that must end before the form may go. */
  onRetenir: (retenue: boolean) => void;
}

function FenetreEncaissement({ utilisateur, session, onRetenir, ...proprietes }: ProprietesFenetre) {
  const encaissement = useEncaissement(proprietes, utilisateur, session);
  const { occupe, enAttente, etat, plafond, panneauDemande, valider, fermer } = encaissement;
  const contenu = useToucheEntree(encaissement, !panneauDemande && !plafond);
  const fige = occupe || enAttente || !!encaissement.interrompu;
  useEffect(() => onRetenir(fige), [onRetenir, fige]);
  return (
    <>
      <Fenetre
        titre={proprietes.versement ? traduire("Versement") : traduire("Encaissement")}
        description={description(encaissement, proprietes)}
        taille="xxl"
        retenue={occupe || enAttente}
        onFermer={fermer}
        classeCorps="flex flex-col"
        pied={!panneauDemande && <PiedEncaissement encaissement={encaissement} onValider={valider} />}
      >
        <div ref={contenu} className="contents">
          <div className="px-5 pt-4 empty:hidden sm:px-6">
            <ComplementMinimum {...encaissement} />
          </div>
          <div className="flex flex-1 flex-col sm:grid sm:grid-cols-[19.5rem_minmax(0,1fr)]">
            <div className="max-sm:contents sm:flex sm:flex-col sm:gap-5 sm:border-r sm:border-trait sm:bg-surface-2/60 sm:p-6 bas:py-3">
              <div className="px-5 pt-3 sm:p-0">
                <ResumeAddition {...etat} />
              </div>
              {/* Before the amount, also on a phone: money already paid must not be asked again. */}
              <div
                inert={fige}
                data-entree-reservee
                className={classes("px-5 pt-3 empty:hidden sm:p-0", fige && !occupe && "opacity-50")}
              >
                <OffreCredit {...encaissement} />
              </div>
              <ResumeArticlesEncaissement commandeId={proprietes.commandeId} remise={etat.remise} />
              <div
                inert={fige}
                data-entree-reservee
                className={classes(
                  "flex flex-col gap-3 px-5 pb-5 empty:hidden max-sm:order-1 sm:p-0",
                  fige && !occupe && "opacity-50",
                )}
              >
                <PanneauxClient encaissement={encaissement} />
              </div>
            </div>
            <div className="min-w-0 px-5 py-4 sm:p-6 bas:py-3">
              <SaisiePaiement encaissement={encaissement} />
            </div>
          </div>
        </div>
      </Fenetre>
      {plafond && <ApprobationArdoise {...encaissement} />}
    </>
  );
}

function description({ donnees }: EtatEncaissement, { commandeId, versement }: ProprietesEncaissement) {
  if (versement) return versement.titre;
  if (estVenteComptoir(donnees, commandeId)) return traduire("Vente au comptoir");
  const nom = libelleTableCommande(donnees, commandeId);
  return nom && !emporterDeCommande(donnees, commandeId)
    ? traduire("Table {nom}", { nom: nomApresTable(nom) })
    : nom;
}

/** Who takes on part of the bill, or earns points with it. */
function PanneauxClient({ encaissement }: { encaissement: EtatEncaissement }) {
  const { formulaire, changer, etat, gereClients, idDeMode, proposerReste, setModifiee } = encaissement;
  const { commandeId, versement } = encaissement.encaissement;
  const dejaPris = etat.paiements.some(({ tiersPayant }) => tiersPayant);
  return (
    <>
      {gereClients && !versement && !dejaPris && (
        <PanneauTiersPayant
          base={etat.net}
          applique={formulaire.assureur}
          onAppliquer={({ part, ...assureur }) =>
            changer({
              assureur,
              clientArdoise: assureur.assureurId,
              moyenId: idDeMode("ardoise"),
              facon: "montant",
              montant: String(Math.min(part, etat.reste)),
            })
          }
          onRetirer={() =>
            changer({
              assureur: undefined,
              clientArdoise: undefined,
              moyenId: idDeMode("especes"),
              montant: String(etat.reste),
            })
          }
        />
      )}
      <PanneauFidelitePaiement
        commandeId={commandeId}
        groupe={etat.groupe}
        net={etat.net}
        reste={etat.reste}
        clientId={formulaire.clientFidele}
        onChange={(clientFidele) => changer({ clientFidele })}
        onReduction={proposerReste}
        onOccupe={setModifiee}
      />
    </>
  );
}

interface ProprietesPied {
  encaissement: EtatEncaissement;
  onValider: () => void;
}

function PiedEncaissement({ encaissement, onValider }: ProprietesPied) {
  const { calcul, etat, occupe, interrompu, modifiee } = encaissement;
  const { excedent, rendu } = calcul;
  const montant = interrompu?.accord.demande?.montant ?? interrompu?.encaissement.montant ?? calcul.montant;
  const aide =
    montant > 0 && montant < etat.reste
      ? traduire("Paiement partiel : il restera {montant} à régler.", {
          montant: formaterMontant(etat.reste - montant),
        })
      : excedent > 0
        ? traduire("Rendez {montant} au client.", { montant: formaterMontant(rendu) })
        : traduire("Entrée pour valider.");
  return (
    <>
      <span className="chiffres hidden w-76 text-[13px] text-encre-3 sm:block">{aide}</span>
      <Bouton
        variante="principal"
        taille="lg"
        icone={Check}
        chargement={occupe}
        disabled={montant <= 0 || modifiee}
        // The second half of a double tap that opened the dialog must not pay the bill.
        onClick={({ detail }) => detail <= 1 && onValider()}
        className="chiffres text-base sm:flex-1 bas:h-12"
      >
        {libelleValider(encaissement)} · {formaterMontant(montant)}
      </Bouton>
    </>
  );
}

function libelleValider({ formulaire, calcul, etat, moyen, avecCredit }: EtatEncaissement): string {
  const { facon, partsReglees, personnes, assureur } = formulaire;
  if (facon === "personnes" && calcul.montant < etat.reste)
    return traduire("Régler la part {n} sur {total}", { n: partsReglees + 1, total: personnes });
  if (moyen.mode !== "ardoise") return traduire("Valider le paiement");
  if (assureur) return traduire("Part de l’assureur sur son compte");
  return avecCredit ? traduire("Payer avec son crédit") : traduire("Mettre sur l'ardoise");
}
