/*
 * Edits the payroll rules that apply from a chosen month on. One form holds all the values, and
 * the sections receive that form instead of their own state, so a label typed in one section shows
 * at once in the titles of the others. Fields and the button for proposed values change only the
 * form; storage is touched when the form is saved. The country selects the proposed values and
 * part of the wording.
 */
import { RotateCcw, Settings2 } from "lucide-react";
import type { LibellesPaie } from "@/core/data/documents/personnel";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { moisDe } from "@/core/settings/jours";
import { paysParCode } from "@/core/settings/pays";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { chargesConnues } from "@/domain/staff/cotisations";
import {
  libellesCotisations,
  REGLAGES_PAIE_DEFAUT,
  reglagesPaiePays,
  reglesRetards,
} from "@/domain/staff/reglagesPaie";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerReglagesPaie } from "@/writers/staff/paies";
import { usePersonnel } from "../usePersonnel";
import { ChampsImpot } from "./ChampsImpot";
import { ChampActif, ChampNombre, ChampSomme, remplacer, type SaisieReglages } from "./ChampsReglages";
import { texteSansCharges } from "./texteSansCharges";

/**
 * Matched by position with the majorations of the settings, so the order matters. TempsDeTravail
 * gives any further step a general label.
 */
const MAJORATIONS = [
  traduire("Majoration des 8 premières heures sup. (%)"),
  traduire("Majoration des 8 suivantes (%)"),
];

/**
 * In minutes.
 */
const TOLERANCE_MAX = 120;

/**
 * What the sections share: the one form they all edit, and the country code that selects their
 * wording.
 */
export interface De {
  de: Formulaire<SaisieReglages>;
  pays: string;
}

/** The rules that payslips still to be validated follow. */
export function FenetreReglagesPaie({ onFermer }: { onFermer: () => void }) {
  const { pays, reglages, libelles, aujourdhui } = usePersonnel();
  // Serves as both the starting month and the latest one that can be chosen, so the rules cannot
  // be set to begin in a future month.
  const courant = moisDe(aujourdhui);
  const formulaire = useFormulaire<SaisieReglages>({
    // Lateness rules pass through reglesRetards here as they do in the fields of Retards, so the
    // form starts from the same values that those fields display.
    depart: () => ({ ...reglages, retards: reglesRetards(reglages), libelles, depuis: courant }),
    // A label made only of spaces counts as empty, and a single such label is enough to raise the
    // message.
    verifier: ({ libelles: noms }) => ({
      libelles:
        !Object.values<string>(noms).every((nom) => nom.trim()) && traduire("Donnez un nom à chaque ligne."),
    }),
    // The starting month is split from the rest because it is stored beside the settings, not
    // among them.
    enregistrer: async ({ depuis, ...saisie }, cle) => {
      // An emptied field gives 0, and a legal week of 0 hours is replaced by the default. This
      // needs ||, since ?? would let the 0 through.
      const paie = { ...saisie, dureeLegale: saisie.dureeLegale || REGLAGES_PAIE_DEFAUT.dureeLegale };
      // The id is built from the form's key, and a failed write leaves the window open because the
      // next two calls are not reached.
      await enregistrerReglagesPaie({ paie, depuis }, auteurCourant(), `reglages_personnel:${cle}`);
      notifier(traduire("Réglages enregistrés"));
      onFermer();
    },
  });
  const nomPays = paysParCode(pays).nom;
  // Puts the country's values, chosen with the establishment's currency, into the form along with
  // the labels that go with them. Labels typed before are overwritten, but nothing is stored until
  // the form is saved.
  const proposer = () => {
    const proposes = reglagesPaiePays(pays, reglagesEtablissement().monnaie);
    formulaire.changer({ ...proposes, libelles: libellesCotisations(proposes, pays) });
  };
  const sections = { de: formulaire, pays };
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      taille="xl"
      icone={Settings2}
      titre={traduire("Réglages de la paie")}
      description={traduire(
        "Pays de l’établissement : {pays}. Vérifiez les valeurs avec votre comptable : elles s’appliquent aux paies non encore validées.",
        { pays: nomPays },
      )}
      onFermer={onFermer}
      className="flex flex-col"
    >
      <ChampDe
        groupe
        de={formulaire}
        nom="depuis"
        libelle={traduire("À partir de la paie de")}
        aide={traduire("Les paies des mois d’avant gardent leurs réglages.")}
        className="mb-5"
      >
        {({ valeur, onChange }) => (
          <ChoixDate pas="mois" valeur={valeur} actuelle={courant} max={courant} onChange={onChange} />
        )}
      </ChampDe>
      <Bouton taille="sm" icone={RotateCcw} onClick={proposer} className="mb-5 self-start">
        {traduire("Valeurs proposées : {pays}", { pays: nomPays })}
      </Bouton>
      <TempsDeTravail {...sections} />
      <Retards {...sections} />
      <Libelles {...sections} />
      <Retenues {...sections} />
      <Charges {...sections} />
    </FenetreFormulaire>
  );
}

const Deux = ({ children }: { children: React.ReactNode }) => (
  <div className="grid gap-4 sm:grid-cols-2">{children}</div>
);

function TempsDeTravail({ de }: De) {
  // Only the number of steps is needed here, as each field reads its own rate. The count comes
  // from the settings, and no step can be added or removed on this screen.
  const paliers = useValeurs(de, ({ majorations }) => majorations.length);
  // Surcharges accept up to 300, where ChampNombre would stop at 100 by default. With three steps,
  // the first two take their names from MAJORATIONS and the third falls back to the general label.
  return (
    <SectionFormulaire titre={traduire("Temps de travail et congés")}>
      <Deux>
        <ChampNombre
          de={de}
          libelle={traduire("Durée légale (heures par semaine)")}
          suffixe="h"
          lire={({ dureeLegale }) => dureeLegale}
          ecrire={(_, dureeLegale) => ({ dureeLegale })}
        />
        <ChampNombre
          de={de}
          libelle={traduire("Congés payés (jours par mois)")}
          suffixe={traduire("jours")}
          lire={({ congesParMois }) => congesParMois}
          ecrire={(_, congesParMois) => ({ congesParMois })}
        />
        {Array.from({ length: paliers }, (_, rang) => (
          <ChampNombre
            key={rang}
            de={de}
            libelle={MAJORATIONS[rang] ?? traduire("Majoration au-delà (%)")}
            max={300}
            lire={({ majorations }) => majorations[rang] ?? 0}
            ecrire={({ majorations }, taux) => ({ majorations: remplacer(majorations, rang, taux) })}
          />
        ))}
      </Deux>
    </SectionFormulaire>
  );
}

/**
 * Both fields read and write the retards group through reglesRetards and return it whole with one
 * key replaced, so changing the tolerance keeps the choice about deductions, and the reverse.
 */
const Retards = ({ de }: De) => (
  <SectionFormulaire titre={traduire("Retards")}>
    <ChampNombre
      de={de}
      libelle={traduire("Tolérance (minutes)")}
      aide={traduire(
        "Une arrivée pointée après l’heure prévue au planning compte comme un retard au-delà de cette marge.",
      )}
      suffixe="min"
      decimales={0}
      max={TOLERANCE_MAX}
      lire={(reglages) => reglesRetards(reglages).tolerance}
      ecrire={(reglages, tolerance) => ({ retards: { ...reglesRetards(reglages), tolerance } })}
    />
    <ChampActif
      de={de}
      titre={traduire("Retenir le temps de retard sur le salaire")}
      aide={traduire(
        "Au taux horaire, pour le seul temps non travaillé, jamais comme une amende. À vérifier avec votre comptable. Sans effet sur un salaire à l’heure, déjà payé au temps pointé.",
      )}
      lire={(reglages) => reglesRetards(reglages).retenir}
      ecrire={(reglages, retenir) => ({ retards: { ...reglesRetards(reglages), retenir } })}
    />
  </SectionFormulaire>
);

/**
 * Pairs each label's key with a fixed heading for its input, which still says what the item is
 * once the label itself has been reworded.
 */
const NOMS: readonly [keyof LibellesPaie, string][] = [
  ["caisse", traduire("Caisse sociale")],
  ["autre", traduire("Autre cotisation")],
  ["impot", traduire("Impôt sur les salaires")],
];

function Libelles({ de }: De) {
  // The whole group is needed because each input writes it back whole with one key replaced. The
  // fund's label also appears in the section's description while it is being typed.
  const libelles = useValeurs(de, (reglages) => reglages.libelles);
  return (
    <SectionFormulaire
      titre={traduire("Libellés")}
      description={traduire(
        "Sur les bulletins, l’état de paie, les fiches des employés (« Numéro {caisse} ») et l’export.",
        { caisse: libelles.caisse },
      )}
    >
      <div className="grid gap-4 sm:grid-cols-3">
        {NOMS.map(([cle, nom]) => (
          <Champ key={cle} libelle={nom}>
            <SaisieTexte
              valeur={libelles[cle]}
              onChange={(texte) => de.changer({ libelles: { ...libelles, [cle]: texte } })}
              maxLength={40}
            />
          </Champ>
        ))}
      </div>
    </SectionFormulaire>
  );
}

function Retenues({ de, pays }: De) {
  // The two labels come from the form, not from the stored settings, so the titles below follow
  // what is typed under Libelles.
  const { caisse, autre } = useValeurs(de, ({ libelles }) => libelles);
  // Turning a contribution off changes only its actif key. Its rate and ceiling stay visible,
  // editable and stored, and are still there when it is turned on again.
  return (
    <SectionFormulaire titre={traduire("Retenues sur salaire")}>
      <ChampActif
        de={de}
        titre={traduire("{caisse} (pension vieillesse)", { caisse })}
        lire={({ cnps }) => cnps.actif}
        ecrire={({ cnps }, actif) => ({ cnps: { ...cnps, actif } })}
      />
      <Deux>
        <ChampNombre
          de={de}
          libelle={traduire("Taux salarié {caisse} (%)", { caisse })}
          lire={({ cnps }) => cnps.taux}
          ecrire={({ cnps }, taux) => ({ cnps: { ...cnps, taux } })}
        />
        <ChampSomme
          de={de}
          libelle={traduire("Plafond mensuel {caisse}", { caisse })}
          aide={traduire("0 : sans plafond.")}
          lire={({ cnps }) => cnps.plafond}
          ecrire={({ cnps }, plafond) => ({ cnps: { ...cnps, plafond } })}
        />
      </Deux>
      <ChampActif
        de={de}
        titre={autre}
        lire={({ cfc }) => cfc.actif}
        ecrire={({ cfc }, actif) => ({ cfc: { ...cfc, actif } })}
      />
      <Deux>
        <ChampNombre
          de={de}
          libelle={traduire("Taux salarié : {cotisation} (%)", { cotisation: autre })}
          lire={({ cfc }) => cfc.taux}
          ecrire={({ cfc }, taux) => ({ cfc: { ...cfc, taux } })}
        />
      </Deux>
      <ChampsImpot de={de} pays={pays} />
    </SectionFormulaire>
  );
}

function Charges({ de, pays }: De) {
  // chargesConnues judges the settings as a whole, so the whole set is read here and not just the
  // employer's rates.
  const reglages = useValeurs(de, (valeurs) => valeurs);
  const { caisse, autre } = reglages.libelles;
  // CM uses the fixed names CFC and FNE; elsewhere the typed label of the second contribution and
  // a general wording take their place.
  const cameroun = pays === "CM";
  // The employer's rates are plain numbers inside patronal. They share the names cnps and cfc with
  // the groups edited in Retenues, which hold the employee's side, so changing one leaves the
  // other as it is. The alert at the end is judged on the form's present values, before anything
  // is saved.
  return (
    <SectionFormulaire titre={traduire("Charges patronales (estimation)")}>
      <Deux>
        <ChampNombre
          de={de}
          libelle={traduire("{caisse} employeur (%)", { caisse })}
          aide={traduire("Pension, allocations familiales, accidents du travail.")}
          lire={({ patronal }) => patronal.cnps}
          ecrire={({ patronal }, cnps) => ({ patronal: { ...patronal, cnps } })}
        />
        <ChampNombre
          de={de}
          libelle={
            cameroun
              ? traduire("CFC employeur (%)")
              : traduire("{cotisation}, part employeur (%)", { cotisation: autre })
          }
          lire={({ patronal }) => patronal.cfc}
          ecrire={({ patronal }, cfc) => ({ patronal: { ...patronal, cfc } })}
        />
        <ChampNombre
          de={de}
          libelle={cameroun ? traduire("FNE (%)") : traduire("Autres charges patronales (%)")}
          lire={({ patronal }) => patronal.fne}
          ecrire={({ patronal }, fne) => ({ patronal: { ...patronal, fne } })}
        />
      </Deux>
      {!chargesConnues(reglages) && <Encart ton="alerte">{texteSansCharges()}</Encart>}
    </SectionFormulaire>
  );
}
