/*
 * Draws the cards that set when a service day ends, how much history each device keeps, and who
 * receives the reports. The first two share one component, which pairs a list of numbers with a
 * notice explaining the option picked, and differ only in the texts, choices and functions they
 * hand to it. Choices are written to the form `de`, while the note on earlier day ends comes from
 * the stored settings.
 */
import { traduire } from "@/core/i18n/traduire";
import { CHOIX_HISTORIQUE, FIN_JOURNEE_DEFAUT, HISTORIQUE_DEFAUT } from "@/core/settings/choixEtablissement";
import { texteDepuis } from "@/core/settings/formats";
import { exempleTelephone } from "@/core/settings/numerosTelephone";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { changementDe } from "@/core/settings/valeursDatees";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { useValeurs } from "@/ui/forms/useFormulaire";
import type { ProprietesFiche } from "./formulaireFiche";

/**
 * Hours 0 to 12, so a service day can end at midnight at the earliest and at noon at the latest.
 */
const HEURES_FIN = Array.from({ length: 13 }, (_, heure) => heure);
/** A new device takes long to load more days than these. */
const HISTORIQUE_LONG = 90;

interface ProprietesChoix extends ProprietesFiche {
  /**
   * Limited to form fields that hold a number, because the value read under this name goes
   * straight to `avis`.
   */
  nom: "finJournee" | "historique";
  titre: string;
  sousTitre: string;
  libelle: string;
  choix: readonly number[];
  /**
   * Gets the "recommandé" mark only if it is also one of `choix`; it doesn't select anything by
   * itself.
   */
  conseille: number;
  ecrire: (choix: number) => string;
  /** What the choice comes to. */
  avis: (choix: number) => string;
}

/** A card for one choice that the owner has to understand. */
function CarteChoix({ de, nom, titre, sousTitre, libelle, choix, conseille, ecrire, avis }: ProprietesChoix) {
  // Read from the form apart from the field below, so the notice follows the list as soon as
  // another option is picked. A list element gives its value as text, hence the conversion to a
  // number on change: "0" would fail the `=== 0` tests in the notices.
  const choisi = useValeurs(de, (valeurs) => valeurs[nom]);
  return (
    <CadreCarte>
      <EnteteCarte titre={titre} sousTitre={sousTitre} />
      <div className="flex flex-col gap-4 p-4">
        <ChampDe de={de} nom={nom} libelle={libelle} className="sm:max-w-80">
          {({ valeur, onChange }) => (
            <ListeDeroulante value={valeur} onChange={({ target }) => onChange(Number(target.value))}>
              {choix.map((un) => (
                <option key={un} value={un}>
                  {un === conseille ? `${ecrire(un)} (${traduire("recommandé")})` : ecrire(un)}
                </option>
              ))}
            </ListeDeroulante>
          )}
        </ChampDe>
        <Encart>{avis(choisi)}</Encart>
      </div>
    </CadreCarte>
  );
}

/**
 * With h = 4 the day runs from 4 h to 4 h, and a sale made at 3 h counts for the day before.
 * Midnight needs its own sentence, as h - 1 would give -1.
 */
function avisJournee(h: number): string {
  const journee =
    h === 0
      ? traduire("Une journée de service va de minuit à minuit.")
      : traduire(
          "Une journée de service va de {h} h à {h} h le lendemain : une vente faite à {avant} h du matin compte pour la journée de la veille.",
          { h, avant: h - 1 },
        );
  return `${journee} ${traduire("Les rapports suivent ce découpage.")}`;
}

/**
 * Used for the options and for the note on past changes, so an hour reads the same in both.
 */
const ecrireHeure = (h: number) => (h === 0 ? traduire("Minuit") : traduire("{h} h", { h }));

export function CarteJournee({ de }: ProprietesFiche) {
  const { finJournee, anciennesFins: avant } = useReglagesCourants();
  // Built from the saved hours, so it stays the same whatever the form holds. It is joined to the
  // notice with no space in between, which leaves any separator to texteDepuis.
  const depuis = texteDepuis(changementDe({ finJournee, avant }, "finJournee"), ecrireHeure);
  return (
    <CarteChoix
      de={de}
      nom="finJournee"
      titre={traduire("Journée de service")}
      sousTitre={traduire("Les ventes de la nuit comptent pour la journée commencée la veille")}
      libelle={traduire("Fin de la journée de service")}
      choix={HEURES_FIN}
      conseille={FIN_JOURNEE_DEFAUT}
      ecrire={ecrireHeure}
      avis={(h) => avisJournee(h) + depuis}
    />
  );
}

function avisHistorique(jours: number): string {
  const garde = traduire(
    "Tout l'historique reste sur le serveur et se consulte dans l'espace en ligne. Les postes gardent les ventes récentes, plus ce qui sert toujours : clients et ardoises, stock, rapports Z.",
  );
  // Zero stands for the whole history, so it needs its own test: 0 > 90 is false, and the longest
  // choice would otherwise miss the warning. Exactly 90 days still gets the ordinary sentence.
  const consequence =
    jours === 0 || jours > HISTORIQUE_LONG
      ? traduire(
          "Un historique long ralentit la mise en service d’une nouvelle tablette et occupe plus de place.",
        )
      : traduire("Les rapports plus anciens se consultent dans l’espace en ligne.");
  return `${garde} ${consequence}`;
}

export const CarteHistorique = ({ de }: ProprietesFiche) => (
  <CarteChoix
    de={de}
    nom="historique"
    titre={traduire("Historique sur les postes")}
    sousTitre={traduire("Ce que chaque tablette garde en mémoire")}
    libelle={traduire("Opérations gardées sur chaque poste")}
    choix={CHOIX_HISTORIQUE}
    conseille={HISTORIQUE_DEFAUT}
    ecrire={(n) => (n === 0 ? traduire("Tout l'historique") : traduire("{n} derniers jours", { n }))}
    avis={avisHistorique}
  />
);

export function CarteRapports({ de }: ProprietesFiche) {
  // The country only picks the example number shown in the empty WhatsApp field. The e-mail field
  // below takes several addresses in one text, so it asks for the e-mail keyboard without being of
  // type "email", which accepts a single address by default.
  const pays = useValeurs(de, (valeurs) => valeurs.pays);
  return (
    <CadreCarte>
      <EnteteCarte
        titre={traduire("Rapports sur WhatsApp et par e-mail")}
        sousTitre={traduire("Pour suivre la journée sans être sur place")}
      />
      <div className="flex flex-col gap-4 p-4">
        <ChampDe
          de={de}
          nom="whatsapp"
          libelle={traduire("Numéro WhatsApp qui reçoit les rapports")}
          aide={traduire(
            "En général celui du propriétaire. Avec l’indicatif pour un numéro étranger : +225 07…",
          )}
        >
          {(champ) => <SaisieTelephone {...champ} placeholder={exempleTelephone(pays)} />}
        </ChampDe>
        <Encart>
          {traduire(
            "À la clôture d’une caisse et après le rapport Z, un bouton ouvre WhatsApp avec le rapport prêt à envoyer à ce numéro. Sans numéro, WhatsApp laisse choisir le contact.",
          )}
        </Encart>
        <ChampDe
          de={de}
          nom="emails"
          libelle={traduire("Adresses e-mail qui reçoivent le rapport de clôture")}
          aide={traduire(
            "Envoyé tout seul à la clôture de la dernière caisse, gratuitement. Plusieurs adresses : séparez-les par des virgules (5 au plus).",
          )}
        >
          {(champ) => (
            <SaisieTexte
              {...champ}
              inputMode="email"
              autoCapitalize="none"
              spellCheck={false}
              placeholder="gerant@exemple.com, comptable@exemple.com"
            />
          )}
        </ChampDe>
      </div>
    </CadreCarte>
  );
}
