import { ArrowDownToLine, ArrowUpFromLine, LockKeyhole, LockOpen, TriangleAlert } from "lucide-react";
import { useState } from "react";
import { aDroit, niveauDroit } from "@/core/access/droits";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexer } from "@/core/data/listes";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { ticketDirectDisponible } from "@/devices/output/reglagesMateriel";
import { DialogueOuvertureCaisse } from "@/dialogs/till/DialogueOuvertureCaisse";
import { bilanSession, sessionOuverte } from "@/domain/till/bilanSession";
import { Bouton } from "@/ui/blocks/Bouton";
import { PointPulse } from "@/ui/blocks/CadreCarte";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { annoncerMouvement } from "./bonCaisse";
import { MouvementEspeces } from "./MouvementEspeces";

/** On a phone, the shelves need the room: the icon alone shows, and the text stays the button's name. */
const ICONE_SEULE = "max-sm:size-10 max-sm:p-0 max-sm:[&>span]:sr-only";

const CADRE = "flex flex-wrap items-center gap-x-3 gap-y-2 rounded-xl border px-4 py-2.5";

/** The cashier's till in one line, above the sale. */
export function BandeauCaisse() {
  const utilisateur = sessionUtilisateur((session) => session.utilisateur);
  const donnees = donneesLocales();
  const imprimer = ticketDirectDisponible();
  const [dialogue, setDialogue] = useState<"ouverture" | "entree" | "sortie">();
  if (!utilisateur || !aDroit(utilisateur.role, "caisse.session")) return null;

  const fermer = () => setDialogue(undefined);
  const session = sessionOuverte(donnees, utilisateur._id);
  if (!session)
    return (
      <div className={`${CADRE} border-alerte/30 bg-alerte/7`}>
        <TriangleAlert className="size-4.5 text-alerte" />
        <p className="min-w-48 flex-1 text-[13px]">
          <strong className="font-semibold text-alerte">{traduire("Caisse fermée")}</strong> ·{" "}
          {traduire("comptez le fond de tiroir pour commencer la journée")}
        </p>
        <Bouton variante="principal" icone={LockOpen} onClick={() => setDialogue("ouverture")}>
          {traduire("Ouvrir la caisse")}
        </Bouton>
        {dialogue === "ouverture" && <DialogueOuvertureCaisse onFermer={fermer} />}
      </div>
    );

  const bilan = bilanSession(donnees, session);
  const paiements = indexer(donnees.paiements, "sessionId").get(session._id) ?? [];
  const ventes = new Set(paiements.map(({ commandeId }) => commandeId)).size;
  const droits = {
    entree: niveauDroit(utilisateur.role, "caisse.entree"),
    sortie: niveauDroit(utilisateur.role, "caisse.sortie"),
  };
  const sens = dialogue === "ouverture" ? undefined : dialogue;
  const droit = sens && droits[sens];
  return (
    <div className={`${CADRE} border-trait bg-surface`}>
      <PointPulse />
      <div className="min-w-0 flex-1 text-[13px] leading-4.5">
        <p>
          <strong className="font-semibold">{traduire("Caisse ouverte")}</strong>
          <span className="text-encre-2">
            {" · "}
            {traduire("{nom} depuis {heure}", {
              nom: utilisateur.nom.split(/\s+/)[0] ?? "",
              heure: formaterHeure(session.creeLe),
            })}
          </span>
        </p>
        <p className="chiffres text-xs text-encre-3">
          {[
            traduire("Fond {fond}", { fond: formaterMontant(session.fondInitial) }),
            traduirePluriel(ventes, "{n} vente", "{n} ventes"),
            traduire("{montant} encaissés", { montant: formaterMontant(bilan.encaisse) }),
          ].join(" · ")}
        </p>
      </div>
      <div className="flex gap-2">
        {droits.entree && (
          <Bouton
            taille="sm"
            icone={ArrowDownToLine}
            onClick={() => setDialogue("entree")}
            className={ICONE_SEULE}
          >
            <span>{traduire("Entrée d'espèces")}</span>
          </Bouton>
        )}
        {droits.sortie && (
          <Bouton
            taille="sm"
            icone={ArrowUpFromLine}
            onClick={() => setDialogue("sortie")}
            className={ICONE_SEULE}
          >
            <span>{traduire("Sortie d'espèces")}</span>
          </Bouton>
        )}
        <LienBouton to="/caisse" taille="sm" variante="fantome" icone={LockKeyhole} className={ICONE_SEULE}>
          <span>{traduire("Fermer la caisse")}</span>
        </LienBouton>
      </div>
      {sens && droit && (
        <MouvementEspeces
          sens={sens}
          bilan={bilan}
          droit={droit}
          onFermer={fermer}
          onEnregistre={(mouvement) => {
            fermer();
            annoncerMouvement(mouvement, imprimer);
          }}
        />
      )}
    </div>
  );
}
