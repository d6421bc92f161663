/*
 * Turns a change of the establishment's settings into the records to write and a line for the
 * journal. `ranger` gives each group that was sent its stored form, and the result updates the
 * existing record or makes the first one. If stations are part of the change, it is refused while
 * a category depends on a missing one, and members lose the stations they can no longer use.
 * Values that past days rely on, such as the closing hour, the fees or the stay tax, are stored
 * with their former values. The rule writes nothing itself: it returns the records.
 */
import { estStationStandard, stationsPreparation } from "@/core/access/stationsPreparation";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { cleId } from "@/core/data/documents/commun";
import type {
  DocumentParametres,
  Fiscalite,
  ParametresEtablissement,
  ParametresQuotidiens,
  ReglagesTresorerie,
  StationPreparation,
  TaxeSejour,
} from "@/core/data/documents/parametres";
import { estResponsable } from "@/core/data/documents/roles";
import { traduire } from "@/core/i18n/traduire";
import { FIN_JOURNEE_DEFAUT } from "@/core/settings/choixEtablissement";
import { plusTardif } from "@/core/settings/fuseaux";
import { veille } from "@/core/settings/jours";
import { MODES_PAIEMENT } from "@/core/settings/moyensPaiement";
import { changerLe, type MomentReglage } from "@/core/settings/valeursDatees";
import { soldesDeclares } from "@/domain/till/faitsArgent";
import {
  type Catalogue,
  type Contexte,
  changee,
  momentReglage,
  montantJournal,
  nouvelle,
  RefusGestion,
  type Regle,
  rempli,
  sansNuls,
} from "../catalogue/gestion/regle";

/** The online menu stays with the server, which makes its address. */
export type ChangementReglages = {
  /**
   * A group left out stays as it is, while null asks for its removal.
   */
  [C in Exclude<keyof ParametresEtablissement, "menuPublic">]?: ParametresEtablissement[C] | null;
};

const EN_MAJUSCULES = ["niu", "rccm", "identifiant"] as const;

function fiscaliteChangee(actuelle: Partial<Fiscalite> = {}, changement: Partial<Fiscalite>) {
  // Merged field by field, so a form that sends one tax field doesn't erase the others.
  const fiscalite = { ...actuelle, ...changement };
  // Tests the change and not the merged result: stored fields that weren't sent are left as they
  // are.
  for (const champ of EN_MAJUSCULES)
    if (changement[champ]) fiscalite[champ] = changement[champ]?.toUpperCase();
  return sansNuls(fiscalite);
}

type Soldes = NonNullable<ReglagesTresorerie["soldes"]>;
type Moment = MomentReglage & Pick<Contexte, "maintenant">;

/** Guests whose bill has begun pay the tax of that moment. */
function taxeChangee(
  recue: TaxeSejour,
  { taxeSejour }: ParametresEtablissement,
  { aujourdhui, maintenant }: Moment,
): TaxeSejour | undefined {
  // Without a tax so far, the former value is an amount of 0, which gives the change something to
  // be compared with.
  const actuelle = { montant: 0, parPersonne: false, ...taxeSejour };
  // Both bounds are the present moment and not the end of a day, since a bill begun earlier today
  // must keep its tax.
  const moment = { aujourdhui, clos: maintenant, jusquici: maintenant };
  const taxe = changerLe(actuelle, recue, ["montant", "parPersonne"], moment);
  // A tax of 0 is stored only if it has former values to tell; otherwise the group disappears.
  return taxe.montant || taxe.avant ? taxe : undefined;
}

/** Days that are over keep the hour at which they ended, before the first change too. */
function parametresChanges(
  recus: ParametresQuotidiens,
  { parametres: actuels }: ParametresEtablissement,
  { aujourdhui, clos }: Moment,
): ParametresQuotidiens {
  // `avant` is taken from the stored record, whatever was sent: a caller can't rewrite the
  // history.
  const voulus: ParametresQuotidiens = sansNuls({ ...actuels, ...recus, avant: actuels?.avant });
  // Without a closing hour there is nothing to date.
  if (voulus.finJournee === undefined) return voulus;
  // If no hour was ever set, past days ended at the default one, and this is what has to be kept
  // for them.
  const anciens = { finJournee: FIN_JOURNEE_DEFAUT, ...actuels };
  // Yesterday is the least that counts as over: if today is the 10th and `clos` the 7th, the
  // former hour holds up to the 9th.
  return changerLe(anciens, voulus, ["finJournee"], {
    aujourdhui,
    clos: plusTardif(clos, veille(aujourdhui)),
  });
}

/** A balance declared for a later day leaves the books of the days before as they are. */
const soldesDates = (voulus: Soldes, actuelle: ReglagesTresorerie = {}): Soldes =>
  Object.fromEntries(
    (Object.keys(voulus) as (keyof Soldes)[]).flatMap((compte) => {
      const { [compte]: voulu } = voulus;
      if (!voulu) return [];
      // Keeps the declarations that come before the new one. With balances of the 1st and the
      // 10th, a new one for the 5th keeps the 1st and replaces the 10th.
      const avant = soldesDeclares(actuelle, compte).filter(({ le }) => le < voulu.le);
      return [[compte, { ...voulu, avant: rempli(avant) }]];
    }),
  );

const tresorerieRangee = (
  tresorerie: ReglagesTresorerie,
  { tresorerie: actuelle }: ParametresEtablissement,
  moment: Moment,
): ReglagesTresorerie | undefined => {
  // A treasury field that isn't named here is not stored, so a new one has to be added to this
  // list and to the object below.
  const { categories, frais, soldes, comptes, anciensComptes, modes, moyens } = tresorerie;
  // The group is rebuilt from what was sent, except that fees and balances keep their history and
  // former accounts stay when none are sent. Filtering `MODES_PAIEMENT` gives the modes its order
  // and drops unknown ones. Cash can't be switched off, either as a mode or as a means of payment.
  return rempli(
    sansNuls({
      categories: rempli(categories),
      frais: rempli(changerLe(actuelle?.frais ?? {}, sansNuls(frais ?? {}), ["momo", "carte"], moment)),
      soldes: rempli(soldesDates(soldes ?? {}, actuelle)),
      comptes: rempli(comptes),
      anciensComptes: anciensComptes ?? actuelle?.anciensComptes,
      modes: modes && MODES_PAIEMENT.filter((mode) => mode === "especes" || modes.includes(mode)),
      moyens: rempli(moyens)?.map((moyen) => (moyen.id === "especes" ? { ...moyen, actif: true } : moyen)),
    }),
  );
};

/**
 * Drops blank texts and empty objects or lists. Numbers and booleans are dropped too, so a
 * document setting has to be a text or an object.
 */
const documentsRemplis = (documents: Record<string, unknown>) =>
  rempli(
    Object.fromEntries(
      Object.entries(documents).filter(([, valeur]) =>
        typeof valeur === "string"
          ? valeur.trim()
          : valeur && typeof valeur === "object" && Object.keys(valeur).length,
      ),
    ),
  );

const stationsNommees = (stations: readonly StationPreparation[]) =>
  rempli(stations.map((station) => ({ ...station, nom: station.nom.trim() })));

/**
 * Null is taken out of the types because `ranger` deals with it before any of these functions is
 * called.
 */
type Groupes = { [C in keyof ChangementReglages]-?: NonNullable<ChangementReglages[C]> };

/** How each group is stored; undefined removes it. The others are stored as they are sent. */
const RANGER: {
  [C in keyof Groupes]?: (
    recu: Groupes[C],
    actuels: ParametresEtablissement,
    moment: Moment,
  ) => ParametresEtablissement[C];
} = {
  parametres: parametresChanges,
  fiscalite: (recu, { fiscalite }) => fiscaliteChangee(fiscalite, recu),
  tresorerie: tresorerieRangee,
  documents: documentsRemplis,
  postes: stationsNommees,
  taxeSejour: taxeChangee,
  // A text of spaces alone removes the group.
  conditionsEvenement: (texte) => texte.trim() || undefined,
};

/**
 * A group that isn't listed here is ignored when it is sent. `satisfies` checks that the names
 * exist, not that the list is complete.
 */
const CHAMPS = [
  "nom",
  "ville",
  "parametres",
  "fiscalite",
  "modules",
  "secteur",
  "fidelite",
  "tresorerie",
  "documents",
  "postes",
  "taxeSejour",
  "conditionsEvenement",
  "droits",
] as const satisfies (keyof ChangementReglages)[];

/** What is left of the groups that go on telling former values once they are removed. */
const VIDES: ChangementReglages = { tresorerie: {}, taxeSejour: { montant: 0, parPersonne: false } };

function ranger(
  changement: ChangementReglages,
  actuels: ParametresEtablissement,
  moment: Moment,
): ParametresEtablissement {
  // Null passes this filter, since it stands for a removal; only groups that weren't sent are left
  // out.
  const presents = CHAMPS.filter((champ) => changement[champ] !== undefined);
  return Object.fromEntries(
    presents.map((champ) => {
      // Removing the treasury sends an empty one through its function, so former fees and accounts
      // survive. Any group without an entry in `VIDES` becomes null.
      const recu = changement[champ] ?? VIDES[champ] ?? null;
      // The compiler can't link a field chosen at run time to the parameter type of its function,
      // hence the looser signature.
      const rangement = RANGER[champ] as
        | ((recu: unknown, actuels: object, moment: Moment) => unknown)
        | undefined;
      // The key stays with an undefined value, which tells a removed group from one that wasn't
      // sent.
      return [champ, recu === null ? undefined : rangement ? rangement(recu, actuels, moment) : recu];
    }),
  );
}

/**
 * Fees of 0 and empty lists are skipped; if nothing remains, a general wording is used.
 */
const noterTresorerie = ({ categories, frais }: ReglagesTresorerie = {}): string =>
  [
    categories?.length && `${categories.length} catégories de caisse`,
    frais?.momo && `frais Mobile Money ${frais.momo} %`,
    frais?.carte && `frais carte ${frais.carte} %`,
  ]
    .filter(Boolean)
    .join(" · ") || "Réglages de trésorerie";

/** What the journal says of a change of one group alone. */
const JOURNAUX: {
  [C in keyof ChangementReglages]?: {
    action: string;
    detail: (reglages: ParametresEtablissement, montant: (valeur: number) => string) => string;
  };
} = {
  postes: {
    action: "postes.modification",
    // Without stations of its own, the establishment falls back on the two standard ones.
    detail: ({ postes = [] }) => postes.map(({ nom }) => nom).join(", ") || traduire("Bar et cuisine"),
  },
  tresorerie: { action: "tresorerie.modification", detail: ({ tresorerie }) => noterTresorerie(tresorerie) },
  droits: { action: "droits.modification", detail: ({ nom = "" }) => nom },
  documents: { action: "documents.modification", detail: ({ nom = "" }) => nom },
  conditionsEvenement: { action: "contrat.modification", detail: ({ nom = "" }) => nom },
  fidelite: {
    action: "fidelite.modification",
    // With a step of 1,000, a threshold of 100 and a value of 5,000, it reads as one point per
    // 1,000 spent and 100 points worth 5,000.
    detail: ({ fidelite }, montant) => {
      const { actif, palier = 0, seuil = 0, valeur = 0 } = fidelite ?? {};
      return actif
        ? `1 point / ${montant(palier)} · ${seuil} points = ${montant(valeur)}`
        : "Programme suspendu";
    },
  },
  taxeSejour: {
    action: "taxe.modification",
    detail: ({ taxeSejour }, montant) =>
      taxeSejour?.montant
        ? `${montant(taxeSejour.montant)} ${taxeSejour.parPersonne ? "par personne et par nuit" : "par nuit"}`
        : "Sans taxe de séjour",
  },
};

function journalReglages(
  catalogue: Catalogue,
  changement: ChangementReglages,
  reglages: ParametresEtablissement,
) {
  // Taking the first two keys is enough to know whether the change holds exactly one group.
  const [groupe, autre] = Object.keys(changement) as (keyof ChangementReglages)[];
  // A wording of its own is used only for a lone group; a change of several gets one of the
  // general entries below.
  const seul = groupe && !autre ? JOURNAUX[groupe] : undefined;
  if (seul)
    return {
      action: seul.action,
      detail: seul.detail(reglages, (valeur) => montantJournal(catalogue, valeur)),
    };
  if (changement.modules || changement.secteur) {
    const detail = [reglages.secteur, ...(reglages.modules ?? [])].filter(Boolean).join(", ");
    return { action: "modules.modification", detail };
  }
  return { action: "etablissement.modification", detail: reglages.nom ?? "" };
}

/** A station that still prepares categories stays. */
function exigerStationsLibres({ categories }: Catalogue, stations: readonly StationPreparation[]) {
  // Compared with what `stationsPreparation` makes of the list, not with the raw list, because an
  // empty one still has to leave stations to work with.
  const connus = new Set(stationsPreparation(stations).map(({ id }) => id));
  // The first category without a station is enough to refuse, so the message names one station
  // even if several are concerned.
  const orpheline = categories.find(({ station }) => !connus.has(station));
  if (orpheline)
    throw new RefusGestion(
      traduire(
        "Le poste « {poste} » prépare encore des catégories : choisissez-leur un autre poste avant de le retirer.",
        { poste: orpheline.station },
      ),
    );
}

/** The members whose own stations went, or closed to their role. */
function membresAjustes({ utilisateurs }: Catalogue, stations: readonly StationPreparation[]) {
  // Standard stations are open to everyone. Another one must still exist and be open to the
  // member's role, unless the member is in charge; without `roles` it is open to those in charge
  // alone.
  const ouvert = ({ role }: Utilisateur, id: string) =>
    estStationStandard(id) ||
    stations.some((station) => station.id === id && (estResponsable(role) || station.roles?.includes(role)));
  return utilisateurs.flatMap((membre) => {
    const gardes = membre.postes?.filter((id) => ouvert(membre, id)) ?? [];
    // Filtering can only remove, so equal lengths mean that nothing changed and no record needs
    // writing.
    if (gardes.length === (membre.postes?.length ?? 0)) return [];
    return [changee(membre, { postes: rempli(gardes) })];
  });
}

/** An establishment has one record of them. */
export const ID_REGLAGES = "parametres:etablissement";

/** A change of the settings, by groups: what isn't sent stays as it is. */
export const enregistrerEtablissement: Regle<ChangementReglages, object> = (
  catalogue,
  changement,
  contexte,
) => {
  // Undefined until the settings are saved for the first time.
  const [actuels] = catalogue.parametres;
  const moment = { ...momentReglage(catalogue, contexte), maintenant: contexte.maintenant };
  const champs = ranger(changement, actuels ?? {}, moment);
  // The first record gets its fixed id in place of a generated one, so that creating it twice
  // can't make two sets of settings.
  const reglages = actuels
    ? changee<DocumentParametres>(actuels, champs)
    : nouvelle<DocumentParametres>("parametres", champs, { ...contexte, nouvelId: () => cleId(ID_REGLAGES) });
  // Undefined means that stations weren't part of the change. Their removal gives an empty list
  // instead, which still goes through both checks.
  const stations = changement.postes !== undefined ? (reglages.postes ?? []) : undefined;
  // Comes before the result is put together: a refusal throws, so neither the settings nor the
  // members are returned for writing.
  if (stations) exigerStationsLibres(catalogue, stations);
  return {
    fiches: [reglages, ...(stations ? membresAjustes(catalogue, stations) : [])],
    journal: journalReglages(catalogue, changement, reglages),
    reponse: {},
  };
};
