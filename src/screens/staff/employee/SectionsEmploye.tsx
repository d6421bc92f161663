/*
 * Renders the blocks of an employee's record, from status badges and contract to leave, till work,
 * contact details and identity documents. The components don't depend on one another's output:
 * each takes the employee, and those that need more read the shared `Personnel` object for the
 * local data, today's date and the current instant. The login account is a separate record, found
 * through compteDe wherever a block depends on it. Nothing is written from here; adding a document
 * is left to a callback of the parent.
 */
import {
  CalendarOff,
  Clock,
  FileText,
  IdCard,
  type LucideIcon,
  MonitorSmartphone,
  Phone,
} from "lucide-react";
import type { ReactNode } from "react";
import { libelleFonction } from "@/core/access/libellesRoles";
import { indexerParId } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure, jourLocal, premierJourGarde } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateLongue, formatDuree } from "@/core/settings/fuseaux";
import { JOUR_MS, moisDe, type Periode } from "@/core/settings/jours";
import { compterArticles } from "@/core/settings/nombres";
import { formaterTelephone } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { soldeConges } from "@/domain/staff/conges";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { absencesEmploye, employeActif } from "@/domain/staff/employes";
import { documentsEmploye } from "@/domain/staff/fichiersEmploye";
import { MODES_PAIEMENT_SALAIRE, NATURES_ABSENCE, PERIODES_SALAIRE } from "@/domain/staff/libellesPersonnel";
import { heuresTravaillees, periodesPresence } from "@/domain/staff/presences";
import { travailCaisse } from "@/domain/staff/travailCaisse";
import { AvisHistorique } from "@/ui/blocks/AvisHistorique";
import { Bouton } from "@/ui/blocks/Bouton";
import { LigneInfo } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Personnel } from "../usePersonnel";
import { texteAnciennete } from "./colonnesEffectif";
import { numeroVersement } from "./numeroVersement";
import { VignetteFichier } from "./VignetteFichier";

interface Proprietes {
  employe: EmployeCourant;
  /**
   * Carries the data together with its reference dates, so that blocks given the same object judge
   * the employee against the same day.
   */
  personnel: Personnel;
}

interface ProprietesBloc {
  titre: string;
  icone: LucideIcon;
  children: ReactNode;
}

/**
 * The icon is renamed with a capital because JSX reads a lower-case tag as an HTML element and
 * wouldn't render the component.
 */
const Bloc = ({ titre, icone: Symbole, children }: ProprietesBloc) => (
  <section className="min-w-0 rounded-xl border border-trait p-4">
    <h3 className="mb-2 flex items-center gap-2 text-xs font-semibold tracking-wider text-encre-2 uppercase">
      <Symbole className="size-4 text-encre-3" />
      {titre}
    </h3>
    {children}
  </section>
);

/**
 * Indexes the users by id again on each call, then looks up the employee's linked account. The
 * link is optional, so the result can be undefined and callers have to handle that.
 */
const compteDe = ({ employe, personnel }: Proprietes) =>
  indexerParId(personnel.donnees.utilisateurs).get(employe.utilisateurId ?? "");

export function Badges({ employe, personnel }: Proprietes) {
  const { aujourdhui } = personnel;
  // Only the existence of the account is tested for the badge below, so a suspended account still
  // shows its role here. AvisCompte is the one that looks at whether the account is active.
  const compte = compteDe({ employe, personnel });
  // Matters only when employeActif says no: it separates somebody who hasn't started from somebody
  // who has left. With today at 2025-03-01, a start on 2025-03-10 gives the arrival date, while a
  // start on 2025-01-06 gives the departed label. The comparison works on the text of the days,
  // which sorts correctly as long as they are written year first.
  const futur = employe.contrat.debut > aujourdhui;
  return (
    <div className="flex flex-wrap gap-2">
      {employeActif(employe, aujourdhui) ? (
        <Pastille point ton="succes">
          {traduire("En poste")}
        </Pastille>
      ) : (
        <Pastille>
          {futur
            ? traduire("Arrive le {date}", { date: dateLongue(employe.contrat.debut) })
            : traduire("Parti¦emploi")}
        </Pastille>
      )}
      {compte && (
        <Pastille ton="laiton">
          {traduire("Compte de caisse : {role}", { role: libelleFonction(compte) })}
        </Pastille>
      )}
    </div>
  );
}

/** Somebody who left can still sell and open the drawer with their code. */
export const AvisCompte = ({ employe, personnel }: Proprietes) =>
  employe.sortie &&
  employe.sortie.date <= personnel.aujourdhui &&
  compteDe({ employe, personnel })?.actif && (
    <Encart ton="alerte">
      {traduire("Son code ouvre encore la caisse : désactivez son compte dans Gestion, rubrique Équipe.")}
    </Encart>
  );

/**
 * Optional dates such as the end of the contract or of the trial period get a row only when they
 * are set. The `cnps` row is kept even when empty and then asks for the number, so that the gap is
 * noticed. A missing payment record is shown as cash, and deductions are listed last with a minus
 * sign put before the formatted amount.
 */
export function ContratEtSalaire({ employe, personnel }: Proprietes) {
  // `retenues` may be absent from the record; the empty default lets the rows below be mapped
  // without a test.
  const { contrat, salaire, paiement, cnps, retenues = [] } = employe;
  const { aujourdhui, libelles } = personnel;
  // Seniority is added only once the contract has begun, its first day included. Before that,
  // texteAnciennete returns an arrival date, which would repeat the start date already shown next
  // to it.
  const embauche = joindre(
    dateLongue(contrat.debut),
    contrat.debut <= aujourdhui && texteAnciennete(employe, aujourdhui),
  );
  return (
    <Bloc titre={traduire("Contrat et rémunération")} icone={FileText}>
      <dl>
        <LigneInfo libelle={traduire("Embauche")} valeur={embauche} />
        {contrat.fin && <LigneInfo libelle={traduire("Fin du contrat")} valeur={dateLongue(contrat.fin)} />}
        {contrat.essaiFin && (
          <LigneInfo libelle={traduire("Fin de la période d’essai")} valeur={dateLongue(contrat.essaiFin)} />
        )}
        <LigneInfo
          libelle={traduire("Salaire de base")}
          valeur={joindre(
            `${formaterMontant(salaire.montant)} ${PERIODES_SALAIRE[salaire.periode]}`,
            salaire.depuis && traduire("à partir du {date}", { date: dateLongue(salaire.depuis) }),
          )}
        />
        <LigneInfo
          libelle={traduire("Versement")}
          valeur={joindre(MODES_PAIEMENT_SALAIRE[paiement?.mode ?? "especes"], numeroVersement(employe))}
        />
        <LigneInfo
          libelle={traduire("Numéro {caisse}", { caisse: libelles.caisse })}
          valeur={cnps || <span className="text-alerte">{traduire("À renseigner")}</span>}
        />
        {retenues.map(({ libelle, montant }, rang) => (
          <LigneInfo key={rang} libelle={libelle} valeur={`− ${formaterMontant(montant)}`} />
        ))}
      </dl>
    </Bloc>
  );
}

const Chiffre = ({ children }: { children: ReactNode }) => (
  <p className="chiffres text-2xl font-bold tracking-tight">{children}</p>
);

/**
 * How many absences are listed under the leave balance. The slice takes the first ones in the
 * order absencesEmploye returns them, so the list is only as recent as that order makes it.
 */
const DERNIERES_ABSENCES = 3;

/**
 * The two halves cover different spans: the leave figures come from soldeConges as they are, with
 * no period passed, while the attendance figures are limited to the current month.
 */
export function CongesEtPresences({ employe, personnel }: Proprietes) {
  const { donnees, aujourdhui, fuseau, maintenant } = personnel;
  const absences = absencesEmploye(donnees, employe.id);
  const { acquis, pris, solde } = soldeConges(donnees, employe, personnel);
  // From the first of the current month up to today: on 2025-03-18 it runs from 2025-03-01 to
  // 2025-03-18. On the first of a month both ends are the same day.
  const periode: Periode = { du: `${moisDe(aujourdhui)}-01`, au: aujourdhui };
  // Built in two steps: periodesPresence extracts this employee's periods in the establishment's
  // time zone, then heuresTravaillees totals them with the current instant at hand.
  // `departsManquants` is a list, of which only the length is shown, and its warning disappears
  // when it is empty.
  const { minutes, jours, departsManquants } = heuresTravaillees(
    periodesPresence(donnees, employe.id, periode, fuseau),
    maintenant,
  );
  return (
    <div className="grid gap-4 sm:grid-cols-2">
      <Bloc titre={traduire("Congés")} icone={CalendarOff}>
        <Chiffre>{traduire("{n} jours", { n: solde })}</Chiffre>
        <p className="text-petit text-encre-3">
          {traduire("{acquis} acquis · {pris} pris", { acquis, pris })}
        </p>
        <ul className="mt-2 text-petit">
          {absences.slice(0, DERNIERES_ABSENCES).map(({ _id, nature, du, au }) => (
            <li key={_id}>
              {joindre(
                NATURES_ABSENCE[nature].libelle,
                du === au ? dateLongue(du) : `${dateLongue(du)} → ${dateLongue(au)}`,
              )}
            </li>
          ))}
        </ul>
      </Bloc>
      <Bloc titre={traduire("Présences ce mois")} icone={Clock}>
        <Chiffre>{formatDuree(minutes)}</Chiffre>
        <p className="text-petit text-encre-3">
          {traduirePluriel(jours, "{n} jour pointé", "{n} jours pointés")}
        </p>
        {departsManquants.length > 0 && (
          <p className="text-petit text-alerte">
            {traduirePluriel(departsManquants.length, "{n} départ non pointé", "{n} départs non pointés")}
          </p>
        )}
      </Bloc>
    </div>
  );
}

/**
 * In days. The block's title spells out the same 30 in its translated text, so both have to change
 * together.
 */
const JOURS_TRAVAIL = 30;

/**
 * Till operations are matched by account id, not by employee id, so without a linked account there
 * is nothing to look up and the block is left out. Each row appears only when its count is above
 * zero; when all three counts are zero, a sentence takes the place of the rows.
 */
export function TravailCaisse({ employe, personnel }: Proprietes) {
  const compte = compteDe({ employe, personnel });
  if (!compte) return null;
  // Goes back a fixed length of time from the current instant, not to a midnight: at 15:00 UTC on
  // 31 March the window opens at 15:00 UTC on 1 March. The first day is therefore usually partial.
  const debut = new Date(Date.parse(personnel.maintenant) - JOURS_TRAVAIL * JOUR_MS).toISOString();
  const { ventes, encaisse, prepare } = travailCaisse(personnel.donnees, compte._id, debut);
  // Compared with the window's opening to decide on the history notice. `debut` is an instant, so
  // it is turned into a local day first; comparing it directly would set a timestamp against a
  // day. When no such day is returned, no notice is shown.
  const premier = premierJourGarde();
  return (
    <Bloc titre={traduire("Son travail à la caisse, 30 derniers jours")} icone={MonitorSmartphone}>
      {premier && jourLocal(debut) < premier && <AvisHistorique />}
      <dl>
        {ventes.articles > 0 && (
          <LigneInfo
            libelle={traduire("Ventes prises")}
            valeur={joindre(formaterMontant(ventes.montant), compterArticles(ventes.articles))}
          />
        )}
        {encaisse.additions > 0 && (
          <LigneInfo
            libelle={traduire("Encaissé")}
            valeur={joindre(
              formaterMontant(encaisse.montant),
              traduirePluriel(encaisse.additions, "{n} vente", "{n} ventes"),
            )}
          />
        )}
        {prepare.articles > 0 && (
          <LigneInfo
            libelle={traduire("Préparé au bar ou en cuisine")}
            valeur={joindre(
              compterArticles(prepare.articles),
              traduire("{n} min par bon", { n: prepare.minutes }),
            )}
          />
        )}
      </dl>
      {!(ventes.articles || encaisse.additions || prepare.articles) && (
        <p className="text-petit text-encre-3">{traduire("Aucune opération sur la période.")}</p>
      )}
    </Bloc>
  );
}

/**
 * The person to call in an emergency appears only if a name is recorded: a phone number or an
 * address alone isn't shown. The sentence about missing details looks at the phone, e-mail,
 * address and that name, so a record holding just a birth date shows the date and the sentence
 * together.
 */
export function CoordonneesEmploye({ employe }: Proprietes) {
  const { telephone, email, adresse, naissance, piece, urgence, note, modifieLe } = employe;
  // Pairs of label and value, where an empty value drops the row. Testing before formatting keeps
  // the formatters from being called on a missing phone or date. `as const` makes each pair a
  // tuple, so that the label stays a plain string when destructured and can serve as the key.
  const lignes = [
    [traduire("Téléphone"), telephone && formaterTelephone(telephone)],
    [traduire("E-mail"), email],
    [traduire("Adresse"), adresse],
    [traduire("Date de naissance"), naissance && dateLongue(naissance)],
    [traduire("Pièce d’identité"), piece],
  ] as const;
  return (
    <Bloc titre={traduire("Coordonnées")} icone={Phone}>
      <dl>
        {lignes.map(
          ([libelle, valeur]) => valeur && <LigneInfo key={libelle} libelle={libelle} valeur={valeur} />,
        )}
        {urgence?.nom && (
          <LigneInfo
            libelle={traduire("Proche à prévenir")}
            valeur={
              <>
                {urgence.nom}
                {urgence.lien && ` (${urgence.lien})`}
                {[formaterTelephone(urgence.telephone), urgence.adresse].map(
                  (ligne) =>
                    ligne && (
                      <span key={ligne} className="block">
                        {ligne}
                      </span>
                    ),
                )}
              </>
            }
          />
        )}
      </dl>
      {!(telephone || email || adresse || urgence?.nom) && (
        <p className="text-petit text-encre-3">{traduire("Aucune coordonnée.")}</p>
      )}
      {note && (
        <p className="mt-3 rounded-lg bg-surface-2 px-3 py-2 text-petit wrap-anywhere whitespace-pre-line">
          {note}
        </p>
      )}
      <p className="mt-3 text-xs text-encre-3">
        {traduire("Fiche mise à jour le {date} à {heure}", {
          date: dateLongue(jourLocal(modifieLe)),
          heure: formaterHeure(modifieLe),
        })}
      </p>
    </Bloc>
  );
}

/**
 * Stored documents are passed to the thumbnails by id, and each thumbnail then reads its own file.
 * No removal callback is given, so documents can be opened here but not taken away. The button
 * that calls `onAjouter` exists only while there is no document at all.
 */
export function PiecesIdentite({ employe, personnel, onAjouter }: Proprietes & { onAjouter: () => void }) {
  const { pieces } = documentsEmploye(personnel.donnees, employe.id);
  return (
    <Bloc titre={traduire("Pièce d’identité")} icone={IdCard}>
      {pieces.length > 0 ? (
        <div className="grid grid-cols-3 gap-3 sm:grid-cols-4">
          {pieces.map(({ _id, nom, mime }) => (
            <VignetteFichier key={_id} source={_id} nom={nom} mime={mime} />
          ))}
        </div>
      ) : (
        <div className="flex flex-wrap items-center justify-between gap-2">
          <p className="text-petit text-encre-3">{traduire("Aucune pièce enregistrée.")}</p>
          <Bouton taille="sm" variante="fantome" onClick={onAjouter}>
            {traduire("Ajouter la pièce")}
          </Bouton>
        </div>
      )}
    </Bloc>
  );
}
