import { traduire } from "@/core/i18n/traduire";
import { CHOIX_HISTORIQUE, HISTORIQUE_DEFAUT } from "@/core/settings/choixEtablissement";
import { exempleTelephone } from "@/core/settings/telephones";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Encart } from "@/ui/blocks/EtatVide";
import { ChampDe } from "@/ui/forms/CadreFormulaire";
import { ListeDeroulante } from "@/ui/forms/Champ";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { useValeurs } from "@/ui/forms/useFormulaire";
import type { ProprietesFiche } from "./formulaireFiche";

const HEURES_FIN = Array.from({ length: 13 }, (_, heure) => heure);
const FIN_DEFAUT = 6;
/** A new device takes long to load more days than these. */
const HISTORIQUE_LONG = 90;

const recommande = (texte: string) => `${texte} (${traduire("recommandé")})`;

function noticeJournee(h: number): string {
  if (h === 0) return traduire("Une journée de service va de minuit à minuit.");
  return traduire(
    "Une journée de service va de {h} h à {h} h le lendemain : une vente faite à {avant} h du matin compte pour la journée de la veille.",
    { h, avant: h - 1 },
  );
}

export function CarteJournee({ de }: ProprietesFiche) {
  const fin = useValeurs(de, ({ finJournee }) => finJournee);
  const libelle = (h: number) => (h === 0 ? traduire("Minuit") : traduire("{h} h", { h }));
  return (
    <CadreCarte>
      <EnteteCarte
        titre={traduire("Journée de service")}
        sousTitre={traduire("Les ventes de la nuit comptent pour la journée commencée la veille")}
      />
      <div className="flex flex-col gap-4 p-4">
        <ChampDe
          de={de}
          nom="finJournee"
          libelle={traduire("Fin de la journée de service")}
          className="sm:max-w-80"
        >
          {({ valeur, onChange }) => (
            <ListeDeroulante value={valeur} onChange={({ target }) => onChange(Number(target.value))}>
              {HEURES_FIN.map((h) => (
                <option key={h} value={h}>
                  {h === FIN_DEFAUT ? recommande(libelle(h)) : libelle(h)}
                </option>
              ))}
            </ListeDeroulante>
          )}
        </ChampDe>
        <Encart>{`${noticeJournee(fin)} ${traduire("Les rapports suivent ce découpage.")}`}</Encart>
      </div>
    </CadreCarte>
  );
}

export function CarteRapports({ de }: ProprietesFiche) {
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

export function CarteHistorique({ de }: ProprietesFiche) {
  const jours = useValeurs(de, ({ historique }) => historique);
  const libelle = (n: number) =>
    n === 0 ? traduire("Tout l'historique") : traduire("{n} derniers jours", { n });
  const consequence =
    jours === 0 || jours > HISTORIQUE_LONG
      ? traduire(
          "Un historique long ralentit la mise en service d’une nouvelle tablette et occupe plus de place.",
        )
      : traduire("Les rapports plus anciens se consultent dans l’espace en ligne.");
  return (
    <CadreCarte>
      <EnteteCarte
        titre={traduire("Historique sur les postes")}
        sousTitre={traduire("Ce que chaque tablette garde en mémoire")}
      />
      <div className="flex flex-col gap-4 p-4">
        <ChampDe
          de={de}
          nom="historique"
          libelle={traduire("Opérations gardées sur chaque poste")}
          className="sm:max-w-80"
        >
          {({ valeur, onChange }) => (
            <ListeDeroulante value={valeur} onChange={({ target }) => onChange(Number(target.value))}>
              {CHOIX_HISTORIQUE.map((n) => (
                <option key={n} value={n}>
                  {n === HISTORIQUE_DEFAUT ? recommande(libelle(n)) : libelle(n)}
                </option>
              ))}
            </ListeDeroulante>
          )}
        </ChampDe>
        <Encart>
          {`${traduire("Tout l'historique reste sur le serveur et se consulte dans l'espace en ligne. Les postes gardent les ventes récentes, plus ce qui sert toujours : clients et ardoises, stock, rapports Z.")} ${consequence}`}
        </Encart>
      </div>
    </CadreCarte>
  );
}
