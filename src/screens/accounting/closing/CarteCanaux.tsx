import { CircleCheck, MonitorSmartphone, Scale } from "lucide-react";
import { useMemo } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { ClotureJournee, LigneCloture } from "@/core/data/documents/caisse";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterDateHeure } from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase, montantSigne } from "@/core/settings/formats";
import { joindre, premierMot } from "@/core/settings/textes";
import { tonEcart } from "@/dialogs/till/BilanCaisse";
import { estCanalMobile, LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { ChampDe } from "@/ui/forms/CadreFormulaire";
import type { Formulaire } from "@/ui/forms/etatFormulaire";
import { ChoixRapides, SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieNombre } from "@/ui/forms/SaisieMontant";
import { classes } from "@/ui/theme/classes";
import type { JourneeVue } from "./journeeVue";
import { JUSTIFICATION_MAX, lignesSaisies, type SaisieCloture, useLignes } from "./saisieCloture";

interface Proprietes {
  journee: JourneeVue;
  formulaire: Formulaire<SaisieCloture>;
  modifiable: boolean;
}

/** What should have come in beside what did; the channels that don't fit come first. */
export function CarteCanaux({ journee, formulaire, modifiable }: Proprietes) {
  const { cloture, chiffres } = journee;
  const lignes = useLignes(journee, formulaire);
  // By what the tills gave: a channel doesn't move while its amount is typed.
  const ordre = useMemo(() => {
    const connues = cloture?.canaux ?? lignesSaisies(chiffres, { note: "" });
    return [...connues].sort((a, b) => Number(!a.ecart) - Number(!b.ecart)).map(({ canal }) => canal);
  }, [cloture, chiffres]);
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte
        icone={Scale}
        titre={traduire("Argent reçu par canal")}
        sousTitre={traduire("Espèces recomptées, relevés MTN MoMo et Orange Money, remises de la carte")}
      />
      <ul className="divide-y divide-trait">
        {ordre.map((canal) => {
          const ligne = lignes.find((une) => une.canal === canal);
          return (
            ligne && (
              <LigneCanal
                key={canal}
                ligne={ligne}
                precision={<Precision ligne={ligne} journee={journee} />}
                formulaire={modifiable ? formulaire : undefined}
                notes={canal === "especes" ? journee.bilans : undefined}
              />
            )
          );
        })}
      </ul>
    </CadreCarte>
  );
}

/** What another device, out of touch, had closed for the same day. */
export function CarteCanauxEcartee({ cloture }: { cloture: ClotureJournee }) {
  const { appareil, parId, creeLe, canaux, note } = cloture;
  const nom = nomUtilisateur(useListes("utilisateurs"), parId);
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte
        icone={MonitorSmartphone}
        ton="alerte"
        titre={traduire("Journée clôturée aussi sur {appareil}", { appareil: appareil ?? "?" })}
        sousTitre={joindre(
          nom,
          formaterDateHeure(creeLe),
          traduire("gardée pour mémoire, elle ne compte dans aucun chiffre"),
        )}
      />
      <ul className="divide-y divide-trait">
        {canaux.map((ligne) => (
          <LigneCanal key={ligne.canal} ligne={ligne} />
        ))}
      </ul>
      {note && <p className="border-t border-trait px-4 py-3 text-petit wrap-anywhere">{note}</p>}
    </CadreCarte>
  );
}

/** What to compare the amount with, and where it comes from. */
function Precision({ ligne, journee }: { ligne: LigneCloture; journee: JourneeVue }) {
  const { canal, compte } = ligne;
  const { gardee, cloture, chiffres } = journee;
  if (canal === "especes") {
    const { fonds, sorties, compte: comptees, ecartCaisses } = chiffres.especes;
    const { ventes, reglements } = chiffres.canaux.especes;
    return (
      <>
        {gardee &&
          traduire("Fonds {fonds}, ventes et règlements {ventes}, sorties {sorties}", {
            fonds: montantDansPhrase(fonds),
            ventes: montantDansPhrase(ventes + reglements),
            sorties: montantDansPhrase(sorties),
          })}
        <span className="block">
          {traduire("Compté par les caissiers : {montant}", {
            montant: montantDansPhrase(compte ?? comptees),
          })}
          {!cloture &&
            ecartCaisses !== 0 &&
            ` (${traduire("écart des caisses {montant}, déjà enregistré", { montant: montantSigne(ecartCaisses) })})`}
        </span>
      </>
    );
  }
  const releve =
    (canal === "carte" && traduire("À comparer à la remise du terminal")) ||
    (estCanalMobile(canal) && traduire("À comparer au relevé du compte marchand")) ||
    traduire("À comparer au relevé de la banque");
  return (
    <>
      {releve}
      {compte !== undefined && (
        <span className="block">
          {traduire("Déclaré par les caissiers : {montant}", { montant: montantDansPhrase(compte) })}
        </span>
      )}
    </>
  );
}

interface ProprietesLigne {
  ligne: LigneCloture;
  precision?: React.ReactNode;
  /** None where nothing can be typed. */
  formulaire?: Formulaire<SaisieCloture>;
  /** Tills whose notes may say why cash is missing. */
  notes?: JourneeVue["bilans"];
}

function LigneCanal({ ligne, precision, formulaire, notes }: ProprietesLigne) {
  const { canal, attendu, recu, ecart, justification } = ligne;
  return (
    <li className="grid grid-cols-2 gap-x-4 gap-y-2 px-4 py-3 sm:grid-cols-[minmax(0,1fr)_8rem_11rem]">
      <div className="min-w-0 max-sm:col-span-2">
        <p className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1 sm:justify-start">
          <span className="text-sm font-semibold">{LIBELLES_CANAUX[canal]}</span>
          <Pastille ton={tonEcart(ecart)} icone={ecart ? undefined : CircleCheck}>
            {ecart ? montantSigne(ecart) : traduire("Conforme")}
          </Pastille>
        </p>
        {precision && <p className="mt-1 text-xs leading-4.5 text-encre-3">{precision}</p>}
      </div>
      <Somme libelle={traduire("Attendu")} montant={attendu} saisie={!!formulaire} />
      {formulaire ? (
        <ChampDe de={formulaire} nom={`recu_${canal}`} libelle={traduire("Reçu")}>
          {({ valeur, onChange }) => (
            <SaisieNombre
              aria-label={traduire("Reçu : {canal}", { canal: LIBELLES_CANAUX[canal] })}
              valeur={valeur === undefined ? recu : (valeur ?? undefined)}
              onChange={(montant) => onChange(montant ?? null)}
              onFocus={({ target }) => target.select()}
              onBlur={() => valeur === null && onChange(undefined)}
              placeholder={formaterMontant(recu)}
            />
          )}
        </ChampDe>
      ) : (
        <Somme libelle={traduire("Reçu")} montant={recu} />
      )}
      {ecart !== 0 && (
        <div className="col-span-full max-w-2xl">
          {formulaire ? (
            <Justification canal={canal} formulaire={formulaire} notes={notes} />
          ) : (
            <p className="text-petit wrap-anywhere">{justification ?? "—"}</p>
          )}
        </div>
      )}
    </li>
  );
}

interface ProprietesSomme {
  libelle: string;
  montant: number;
  /** Beside a field, on whose line it stands. */
  saisie?: boolean;
}

const Somme = ({ libelle, montant, saisie }: ProprietesSomme) => (
  <p className="min-w-0">
    <span className={saisie ? "intitule" : "text-xs text-encre-3"}>{libelle}</span>
    <Montant valeur={montant} className={classes("block text-sm font-medium", saisie && "leading-11")} />
  </p>
);

interface ProprietesJustification {
  canal: LigneCloture["canal"];
  formulaire: Formulaire<SaisieCloture>;
  notes?: JourneeVue["bilans"];
}

/** Most evenings, one press says why. */
function Justification({ canal, formulaire, notes = [] }: ProprietesJustification) {
  const listes = useListes("utilisateurs");
  const courantes =
    canal === "especes"
      ? [traduire("Erreur de rendu de monnaie"), traduire("Dépense payée sans bon")]
      : [
          estCanalMobile(canal) ? traduire("Frais de l’opérateur") : traduire("Commission de la banque"),
          traduire("Paiement pas encore reçu"),
        ];
  const options = [
    ...notes.flatMap(({ session, fermeture }) =>
      fermeture?.note
        ? {
            libelle: traduire("Note de {nom}", {
              nom: premierMot(nomUtilisateur(listes, session.caissierId)),
            }),
            valeur: fermeture.note.slice(0, JUSTIFICATION_MAX),
          }
        : [],
    ),
    ...courantes.map((motif) => ({ libelle: motif, valeur: motif })),
  ];
  return (
    <ChampDe de={formulaire} nom={`motif_${canal}`} libelle={traduire("Justification")}>
      {({ valeur = "", onChange }) => (
        <>
          <SaisieTexte
            aria-label={traduire("Justification de l’écart : {canal}", { canal: LIBELLES_CANAUX[canal] })}
            valeur={valeur}
            onChange={onChange}
            maxLength={JUSTIFICATION_MAX}
            placeholder={traduire("Pourquoi cet écart ?")}
          />
          {!valeur && <ChoixRapides options={options} onChoisir={onChange} className="mt-2" />}
        </>
      )}
    </ChampDe>
  );
}
