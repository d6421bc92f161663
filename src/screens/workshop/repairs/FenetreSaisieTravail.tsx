/*
 * Enters a new drop-off or changes an existing job, in one form. The parts below the main window
 * share that form's state: each reads the values it needs and writes back through it, so the
 * reference, the quote and the details stay in step. On saving, the typed values become job
 * fields, are checked against what is already paid, billed or done, and are then written as a
 * change or a creation. The data is read again before the job's own window opens.
 */
import { ChevronDown, Wrench, Zap } from "lucide-react";
import { useEffect, useState } from "react";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateCourte } from "@/core/settings/fuseaux";
import { decalerJour, plusMois } from "@/core/settings/jours";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { useAccordGerant } from "@/dialogs/approval/useAccordGerant";
import { PastilleGarantie } from "@/dialogs/articles/PastillesSerie";
import { ArticlesDevis } from "@/dialogs/documents/ArticlesDevis";
import { ChampClientConnu } from "@/dialogs/documents/ChampClientConnu";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { lignesDevis } from "@/domain/documents/devisSaisi";
import { etatNumerosSerie } from "@/domain/stock/series";
import { comptesTravail } from "@/domain/workshop/comptesTravail";
import { estDepot, motsDepot } from "@/domain/workshop/suiviTravail";
import { NIVEAUX_CARBURANT } from "@/domain/workshop/tablesAtelier";
import {
  basculerExpress,
  champsTravail,
  garantieEnCours,
  numeroTravail,
  refusTravail,
  reprendrePassage,
  suivreExpress,
  type TravailSaisi,
  travailSaisi,
} from "@/domain/workshop/travailSaisi";
import {
  type EtatTravail,
  ligneExpress,
  normaliserReference,
  QUALITES_PIECE,
  travauxEtat,
  travauxParReference,
} from "@/domain/workshop/travaux";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieEntier } from "@/ui/forms/SaisieDecimale";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { refuserReprise } from "@/writers/ecriture";
import { creerTravail, modifierTravail } from "@/writers/workshop/travaux";
import { ChoixTechnicien } from "./ChoixTechnicien";
import type { SuiteAtelier } from "./fenetres";

/**
 * Earlier jobs on the same plate or serial number. The reference is normalised before the lookup,
 * so callers may pass it as typed; an unknown one gives an empty list.
 */
const travauxDe = (donnees: Collections, reference: string): readonly EtatTravail[] =>
  travauxParReference(donnees).get(normaliserReference(reference)) ?? [];

interface ProprietesPartie {
  /**
   * The one form of the window, not a copy: a change made by a part is seen by the others and is
   * what gets saved.
   */
  de: Formulaire<TravailSaisi>;
}

/** What is brought, for whom, and what is to be done: the rest may wait, or stay open. */
export function FenetreSaisieTravail({ travailId, ouvrir, onFermer }: { travailId?: string } & SuiteAtelier) {
  // The trade decides the wording, whether there is a reference field, whether part qualities are
  // offered and which details are asked for.
  const { secteur, fuseau } = useReglagesCourants();
  const mots = motsDepot(secteur);
  // Reads the store when called, not the lists of the last render, so saving sees the job as it is
  // by then. Without an id it finds nothing.
  const trouver = (id = "") => indexerParId(travauxEtat(donneesLocales.getState())).get(id);
  // Frozen when the window opens: this is what the user started from, and it is later passed as
  // the "before" of the change even if the job has moved on since. It stays undefined for a new
  // drop-off.
  const [travail] = useState(() => trouver(travailId));
  const formulaire = useFormulaire<TravailSaisi>({
    depart: () => travailSaisi(travail, nouvelId, fuseau),
    verifier: refusTravail,
    // Any throw or rejected write leaves before the last two steps, so the job's window opens only
    // after a save that went through.
    enregistrer: async (saisi, cle) => {
      // A new job takes its id from the form's key: key "k1" gives "travail:k1". A second try with
      // the same key therefore finds the first one's document instead of making another.
      const id = (travailId as `travail:${string}`) ?? `travail:${cle}`;
      const champs = champsTravail(saisi, fuseau);
      // Written by a try that seemed to have failed, it is there to be changed.
      const present = trouver(id);
      // Asked only for a new drop-off: when editing, finding the job is the normal case.
      if (!travailId) refuserReprise(cle, present);
      // Both an edit and a repeated creation come through here, and are held to the same rules on
      // money.
      if (present) {
        const { paye, regle } = comptesTravail(donneesLocales.getState(), present);
        const total = sommeDe(champs.lignes, montantLigne);
        // Once settled, the total is fixed but the rest may still change: on a paid job of 300, a
        // new note passes, while lines adding up to 350 are refused.
        if (regle && total !== present.total)
          throw new Error(traduire("Travail payé : créez un nouveau dépôt pour la suite."));
        // Approval is needed only to lower the total of a job that is billed or done. Going from
        // 500 to 350 asks for 150; a rise, an equal total, or a quote neither billed nor done goes
        // straight through with no approver.
        const valideParId =
          (present.commandeId || present.fait) && total < present.total
            ? await demander({
                droit: "ligne.annuler",
                titre: traduire("Baisser le devis {numero}", { numero: present.numero }),
                montant: present.total - total,
                total: present.total,
                explication: traduire("Le total passe de {avant} à {apres} ; {paye} sont déjà versés.", {
                  avant: formaterMontant(present.total),
                  apres: formaterMontant(total),
                  paye: formaterMontant(paye),
                }),
              })
            : undefined;
        // On a repeated creation there was no job at opening, so the one found in the store stands
        // as the "before".
        await modifierTravail(id, { avant: travail ?? present, apres: champs }, auteurCourant(), valideParId);
      } else {
        // Worked out at the last moment, from the jobs this device knows. Two counters out of
        // touch can still reach the same number, which is why a scan may match several jobs.
        const numero = numeroTravail(travauxEtat(donneesLocales.getState()));
        await creerTravail({ ...champs, numero }, auteurCourant(), id);
        notifier(traduire("Dépôt {numero} enregistré", { numero }), { detail: champs.objet });
      }
      // Must come before opening the job: its window looks the id up in the lists, which need to
      // hold what was just written.
      await relireDonnees();
      ouvrir({ genre: "travail", travailId: id });
    },
  });
  /** What is known of a vehicle or a device needn't be typed again. */
  const reprendre = () => {
    // Runs when the reference field loses focus, so it takes the values of that moment from the
    // form's state.
    const saisi = formulaire.etat.getState().valeurs;
    const [dernier] = travauxDe(donneesLocales.getState(), saisi.reference);
    // Only for a new drop-off: on an existing job, correcting the reference mustn't overwrite its
    // fields with those of another visit. An unknown reference changes nothing.
    if (dernier && !travail) formulaire.changer(reprendrePassage(saisi, dernier));
  };
  // Declared after the form whose saving calls demander. That works because saving runs on submit,
  // once this line has been reached; accord has to stay rendered in the form for the question to
  // appear.
  const { demander, fenetre: accord } = useAccordGerant();
  // Unfolded from the start when editing, so the details already filled in are in sight; a new
  // drop-off starts with the short form.
  const [details, setDetails] = useState(!!travail);
  // Followed here so that the matching quick choice lights up, also when its exact text was typed
  // by hand.
  const probleme = useValeurs(formulaire, (saisi) => saisi.probleme);
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      taille="xl"
      icone={Wrench}
      titre={travail ? traduire("Modifier {numero}", { numero: travail.numero }) : traduire("Nouveau dépôt")}
      onFermer={onFermer}
    >
      <div className="deux-champs items-start">
        <ChampClientConnu de={formulaire} onSuite={() => document.getElementById("objet-depose")?.focus()} />
        <ChampDe de={formulaire} nom="telephone" libelle={traduire("Téléphone")}>
          {(champ) => <SaisieTelephone {...champ} />}
        </ChampDe>
        <ChampDe de={formulaire} nom="objet" libelle={mots.objet}>
          {(champ) => <SaisieTexte {...champ} id="objet-depose" maxLength={80} />}
        </ChampDe>
        {mots.reference && (
          <ChampDe de={formulaire} nom="reference" libelle={mots.reference}>
            {({ valeur, onChange }) => (
              <SaisieTexte
                data-code-barres=""
                valeur={valeur}
                onChange={onChange}
                onBlur={reprendre}
                maxLength={40}
                className="uppercase"
              />
            )}
          </ChampDe>
        )}
      </div>
      <ReferenceConnue de={formulaire} sauf={travailId ?? `travail:${formulaire.cle()}`} />
      <ChampDe de={formulaire} nom="probleme" libelle={traduire("Travail demandé")}>
        {(champ) => (
          <span className="flex flex-col gap-2">
            <SaisieTexte {...champ} maxLength={200} />
            <ChoixRapides
              options={mots.travaux.map((texte) => ({ libelle: texte, valeur: texte }))}
              actif={probleme}
              onChoisir={champ.onChange}
            />
          </span>
        )}
      </ChampDe>
      <JourPromis de={formulaire} />
      <Devis de={formulaire} qualites={!estDepot(secteur)} />
      {details ? (
        <Details de={formulaire} secteur={secteur} />
      ) : (
        <Bouton icone={ChevronDown} className="self-start" onClick={() => setDetails(true)}>
          {traduire("Plus de détails")}
        </Bouton>
      )}
      {accord}
    </FenetreFormulaire>
  );
}

/**
 * Promised day, typed or picked. The shortcuts count from today: on the 10th they give the 10th,
 * 11th, 13th and 17th.
 */
function JourPromis({ de }: ProprietesPartie) {
  const aujourdhui = jourLocal(maintenantServeur());
  return (
    <ChampDe de={de} nom="promisLe" libelle={traduire("Promis pour le")}>
      {(champ) => (
        <span className="flex flex-wrap items-center gap-2">
          <SaisieJour {...champ} className="w-44" />
          <ChoixRapides
            options={[
              { libelle: traduire("Aujourd’hui"), valeur: aujourdhui },
              { libelle: traduire("Demain"), valeur: decalerJour(aujourdhui) },
              ...[3, 7].map((n) => ({
                libelle: traduire("Dans {n} jours", { n }),
                valeur: decalerJour(aujourdhui, n),
              })),
            ]}
            actif={champ.valeur}
            onChoisir={champ.onChange}
          />
        </span>
      )}
    </ChampDe>
  );
}

/** What is known of a plate or a number as soon as it is typed. */
function ReferenceConnue({ de, sauf }: ProprietesPartie & { sauf: string }) {
  const donnees = useListes();
  const { fuseau } = useReglagesCourants();
  // Normalised here because the serial numbers are looked up with it directly, and so that the
  // length test below counts the normalised characters.
  const reference = useValeurs(de, (saisi) => normaliserReference(saisi.reference));
  const aujourdhui = jourLocal(maintenantServeur());
  // Leaves out the job being edited, or the one a first try already wrote under this form's key:
  // it would otherwise count as an earlier visit of itself.
  const travaux = travauxDe(donnees, reference).filter(({ _id }) => _id !== sauf);
  const garantie = garantieEnCours(travaux, aujourdhui, fuseau);
  // Serial numbers are searched from six characters on: "AB123" is not looked up, "AB1234" is.
  // Earlier jobs are matched at any length.
  const serie = reference.length > 5 ? etatNumerosSerie(donnees).get(reference) : undefined;
  // A serial number that is known but has no sale isn't enough to show the box.
  if (!travaux.length && !serie?.vente) return null;
  return (
    <Encart ton="info">
      {travaux.length > 0 && traduirePluriel(travaux.length, "{n} passage", "{n} passages")}
      {garantie && (
        <strong className="block font-medium">
          {traduire("Sous garantie jusqu’au {date} · {numero}", {
            date: dateCourte(garantie.jusquau),
            numero: garantie.numero,
          })}
        </strong>
      )}
      {serie?.vente && (
        <span className="flex flex-wrap items-center justify-between gap-2">
          <span>
            {traduire("Vendu ici le {date} : {article}", {
              date: dateCourte(jourLocal(serie.vente.le)),
              article: serie.vente.nom,
            })}{" "}
            <PastilleGarantie etat={serie} />
          </span>
          <Bouton taille="sm" onClick={() => de.changer({ objet: serie.vente?.nom ?? "" })}>
            {traduire("Reprendre le nom de l’appareil")}
          </Bouton>
        </span>
      )}
    </Encart>
  );
}

/**
 * Lines of the quote, their total and the express switch. The total is worked out from the lines
 * at each render and isn't stored in the form.
 */
function Devis({ de, qualites }: ProprietesPartie & { qualites: boolean }) {
  const lignes = useValeurs(de, (saisi) => saisi.lignes);
  // A line being typed may have no quantity yet; it counts as 0 here, since ligneExpress is given
  // one in every case.
  const express = lignes.some(({ qte = 0, ...ligne }) => ligneExpress({ ...ligne, qte }));
  // Goes through lignesDevis first, as the typed lines aren't yet in the form that montantLigne
  // adds up.
  const total = sommeDe(lignesDevis(lignes), montantLigne);
  // Hears every change of the form, whichever field it comes from. The function returned by
  // subscribe is the effect's cleanup, so the listener goes away with this part or with a change
  // of form.
  useEffect(
    () =>
      de.etat.subscribe((apres, avant) => {
        // Given the lines before and after, it returns those to keep once the express line has
        // followed. Writing them calls this listener again, and the identity test below is what
        // ends the round: suivreExpress must hand back the same array when nothing has to move, as
        // an equal copy would loop.
        const suivies = suivreExpress(avant.valeurs.lignes, apres.valeurs.lignes);
        if (suivies !== apres.valeurs.lignes) de.changer({ lignes: suivies });
      }),
    [de],
  );
  return (
    <>
      <ArticlesDevis de={de} qualites={qualites ? QUALITES_PIECE : undefined} />
      {lignes.length > 0 && (
        <div className="flex flex-wrap items-center justify-between gap-3">
          <Bouton
            icone={Zap}
            aria-pressed={express}
            variante={express ? "principal" : "secondaire"}
            onClick={() => de.changer({ lignes: basculerExpress(lignes, nouvelId()) })}
          >
            {traduire("Express")}
          </Bouton>
          <strong className="chiffres text-titre">
            {traduire("Total : {montant}", { montant: formaterMontant(total) })}
          </strong>
        </div>
      )}
    </>
  );
}

/**
 * Fields that can wait. Who does the work, its warranty and the note are asked in every trade; the
 * rest depends on it: the vehicle for "auto", the storage place and measurements for a deposit
 * trade, and the unlocking code, accessories and condition for the others.
 */
function Details({ de, secteur }: ProprietesPartie & { secteur: string }) {
  const auto = secteur === "auto";
  const depot = estDepot(secteur);
  return (
    <>
      <div className="deux-champs items-start">
        <ChampDe de={de} nom="technicienId" libelle={traduire("Confié à")}>
          {(champ) => <ChoixTechnicien {...champ} />}
        </ChampDe>
        <ChampDe de={de} nom="garantieJours" libelle={traduire("Garantie du travail")}>
          {(champ) => (
            <span className="flex flex-wrap items-center gap-2">
              <SaisieEntier {...champ} suffixe={traduire("jours¦suffixe")} className="w-28" />
              <ChoixRapides
                options={[30, 60, 90].map((n) => ({ libelle: String(n), valeur: n }))}
                actif={champ.valeur}
                onChoisir={champ.onChange}
              />
            </span>
          )}
        </ChampDe>
        {auto && <ChampsVehicule de={de} />}
        {depot && (
          <ChampDe de={de} nom="emplacement" libelle={traduire("Rangé à")}>
            {(champ) => (
              <SaisieTexte {...champ} maxLength={40} placeholder={traduire("Ex. : Portant B, 12")} />
            )}
          </ChampDe>
        )}
        {!depot && !auto && (
          <>
            <ChampDe de={de} nom="code" libelle={traduire("Code de déverrouillage")}>
              {(champ) => <SaisieTexte {...champ} maxLength={40} />}
            </ChampDe>
            <ChampDe de={de} nom="accessoires" libelle={traduire("Laissé avec")}>
              {(champ) => (
                <SaisieTexte {...champ} maxLength={80} placeholder={traduire("Ex. : chargeur, housse")} />
              )}
            </ChampDe>
            <ChampDe de={de} nom="etat" libelle={traduire("État à l’arrivée")}>
              {(champ) => (
                <SaisieTexte {...champ} maxLength={120} placeholder={traduire("Ex. : coin fendu")} />
              )}
            </ChampDe>
          </>
        )}
      </div>
      {depot && (
        <ChampDe
          de={de}
          nom="mesures"
          libelle={traduire("Mesures")}
          aide={traduire("Une par ligne : « Taille 82 ».")}
        >
          {(champ) => <SaisieLongue {...champ} rows={4} />}
        </ChampDe>
      )}
      <ChampDe de={de} nom="note" libelle={traduire("Note")}>
        {(champ) => <SaisieLongue {...champ} rows={2} maxLength={300} />}
      </ChampDe>
    </>
  );
}

/**
 * Shown only for the "auto" trade. Two fields clean what is typed before it reaches the form: the
 * year keeps its first four digits, so "2015/06" becomes "2015", and the chassis number is put in
 * capitals. The next service can be given as a day, a mileage, or both.
 */
function ChampsVehicule({ de }: ProprietesPartie) {
  // The 3, 6 and 12 month shortcuts count from today, not from the day the job is promised for.
  const aujourdhui = jourLocal(maintenantServeur());
  return (
    <>
      <ChampDe de={de} nom="km" libelle={traduire("Kilométrage")}>
        {(champ) => <SaisieEntier {...champ} suffixe="km" />}
      </ChampDe>
      <ChampDe de={de} nom="carburant" libelle={traduire("Carburant")}>
        {(champ) => (
          <SaisieListe {...champ}>
            <option value="">—</option>
            {Object.entries(NIVEAUX_CARBURANT).map(([cle, libelle]) => (
              <option key={cle} value={cle}>
                {libelle}
              </option>
            ))}
          </SaisieListe>
        )}
      </ChampDe>
      <ChampDe de={de} nom="annee" libelle={traduire("Année")}>
        {({ valeur, onChange }) => (
          <SaisieTexte
            valeur={valeur}
            onChange={(texte) => onChange(texte.replace(/\D/g, "").slice(0, 4))}
            inputMode="numeric"
            className="chiffres"
          />
        )}
      </ChampDe>
      <ChampDe de={de} nom="chassis" libelle={traduire("N° de châssis")}>
        {({ valeur, onChange }) => (
          <SaisieTexte valeur={valeur} onChange={(texte) => onChange(texte.toUpperCase())} maxLength={20} />
        )}
      </ChampDe>
      <ChampDe de={de} nom="rappelLe" libelle={traduire("Prochain entretien")}>
        {(champ) => (
          <span className="flex flex-wrap items-center gap-2">
            <SaisieJour {...champ} className="w-44" />
            <ChoixRapides
              options={[3, 6, 12].map((n) => ({
                libelle: traduire("{n} mois", { n }),
                valeur: plusMois(aujourdhui, n),
              }))}
              actif={champ.valeur}
              onChoisir={champ.onChange}
            />
          </span>
        )}
      </ChampDe>
      <ChampDe de={de} nom="rappelKm" libelle={traduire("Ou à")}>
        {(champ) => <SaisieEntier {...champ} suffixe="km" />}
      </ChampDe>
      <ChampDe de={de} nom="rappelMotif" libelle={traduire("Motif de l’entretien")}>
        {(champ) => <SaisieTexte {...champ} maxLength={60} placeholder={traduire("Entretien")} />}
      </ChampDe>
    </>
  );
}
