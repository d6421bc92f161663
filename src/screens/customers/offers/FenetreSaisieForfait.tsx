/*
 * Creates or edits a package of sessions in a panel form. saisieDeForfait turns the record into
 * form values and forfaitSaisi turns them back, so the fields never touch the record itself.
 * Saving writes the record, then notifies, then closes. The service list, the validity and the
 * summary are separate components that share the one form, so a change made in any of them reaches
 * the summary at once.
 */
import { Ticket } from "lucide-react";
import type { Forfait } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { texteValidite, VALIDITES_FORFAIT } from "@/domain/offers/forfaits";
import {
  chiffresForfait,
  forfaitSaisi,
  refusForfait,
  type SaisieForfait,
  saisieDeForfait,
} from "@/domain/offers/saisieForfait";
import { Encart } from "@/ui/blocks/Encart";
import { Onglets } from "@/ui/blocks/Onglets";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { ListeDeroulante, SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { fichesSaisies } from "@/writers/catalogue/fichesEcrites";
import { enregistrerForfaitGestion } from "@/writers/catalogue/gestionCatalogue";
import { ChoixPrestations } from "./ChoixPrestations";
import { LONGUEUR_NOM_OFFRE } from "./LigneOffre";

/**
 * These ids are stored as the formula and compared by value, here and in ChoixPrestations, so
 * renaming one means changing those tests too.
 */
const FORMULES = [
  { id: "seances", libelle: traduire("Séances par prestation") },
  { id: "choix", libelle: traduire("Séances au choix") },
] as const;
/**
 * Shortcuts only: the field beside them accepts other counts, up to 999.
 */
const SEANCES = [5, 10, 12, 20].map((valeur) => ({ libelle: String(valeur), valeur }));
/**
 * The ids must be valid values of the form's unite, because Duree casts the selected option to
 * that type without checking it.
 */
const UNITES = [
  { id: "jour", libelle: traduire("jours") },
  { id: "semaine", libelle: traduire("semaines") },
  { id: "mois", libelle: traduire("mois") },
  { id: "an", libelle: traduire("ans") },
] as const;

interface Proprietes {
  /** None for a new one. */
  forfait?: Forfait;
  /**
   * Called after a successful save as well as when the user closes the panel.
   */
  onFermer: () => void;
}

/**
 * Without forfait, the window is in creation mode, which changes its title, its button and the
 * notice.
 */
export function FenetreSaisieForfait({ forfait, onFermer }: Proprietes) {
  const { forfaits } = useListes();
  // Prefers the record now in the list over the one passed in, so an update that arrives while the
  // window is open is taken into account. If the id is not in the list, the one passed in is used.
  const actuel = indexerParId(forfaits).get(forfait?._id ?? "") ?? forfait;
  const formulaire = useFormulaire<SaisieForfait>({
    // Also called with undefined for a new package, so saisieDeForfait has to supply the starting
    // values in that case.
    depart: () => saisieDeForfait(actuel),
    suivi: actuel,
    verifier: refusForfait,
    // avant holds form values, like saisie, and not a stored record.
    enregistrer: async (saisie, cle, avant) => {
      // Both the new and the earlier values go through forfaitSaisi with the same id, so the two
      // records have the same shape and can be compared field by field. If the write fails, the
      // lines after it do not run and the window stays open.
      const fiche = await fichesSaisies(cle).ecrire(
        "forfaits",
        forfaitSaisi(saisie, actuel?._id),
        enregistrerForfaitGestion,
        { avant: forfaitSaisi(avant, actuel?._id) },
      );
      // Name and price come from the record the write returned, not from what was typed.
      notifier(actuel ? traduire("Forfait modifié") : traduire("Forfait créé"), {
        detail: joindre(fiche.nom, montantDansPhrase(fiche.prix)),
      });
      onFermer();
    },
  });
  // Chooses the help text and whether the overall session count is asked for. That count applies
  // to "choix" alone, since under "seances" each service has its own. Changing formula updates
  // only this field, so a count already typed is still there on switching back.
  const formule = useValeurs(formulaire, (saisie) => saisie.formule);
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      titre={forfait ? traduire("Modifier le forfait") : traduire("Nouveau forfait")}
      icone={Ticket}
      onFermer={onFermer}
      action={forfait ? undefined : traduire("Créer le forfait")}
    >
      <ChampDe
        de={formulaire}
        nom="nom"
        libelle={traduire("Nom")}
        aide={traduire("Affiché à la caisse, sur le ticket et sur la carte du client.")}
      >
        {(champ) => (
          <SaisieTexte
            {...champ}
            autoFocus
            maxLength={LONGUEUR_NOM_OFFRE}
            placeholder={traduire("Ex. : Pack détente")}
          />
        )}
      </ChampDe>
      <ChampDe de={formulaire} nom="prix" libelle={traduire("Prix du forfait")}>
        {(champ) => <SaisieSomme {...champ} />}
      </ChampDe>
      <Champ
        libelle={traduire("Formule")}
        aide={
          formule === "seances"
            ? traduire("Ex. : 5 massages et 3 manucures. Chaque visite décompte la prestation faite.")
            : traduire("Ex. : 10 séances à prendre parmi les prestations cochées, dans n’importe quel ordre.")
        }
        groupe
      >
        <Onglets
          libelle={traduire("Formule")}
          options={FORMULES}
          valeur={formule}
          onChange={(choisie) => formulaire.changer({ formule: choisie })}
          className="w-full"
        />
      </Champ>
      {formule === "choix" && (
        <ChampDe de={formulaire} nom="seances" libelle={traduire("Nombre de séances")}>
          {(champ) => (
            <>
              <SaisieDecimale {...champ} decimales={0} max={999} />
              <ChoixRapides
                options={SEANCES}
                actif={champ.valeur}
                onChoisir={champ.onChange}
                className="mt-2"
              />
            </>
          )}
        </ChampDe>
      )}
      <ChoixPrestations de={formulaire} forfait={forfait} />
      <Duree de={formulaire} />
      <Resume de={formulaire} />
    </FenetreFormulaire>
  );
}

/**
 * Offers the preset validities, plus a free duration made of a number and a unit.
 */
function Duree({ de }: { de: Formulaire<SaisieForfait> }) {
  // "autre" is added by hand after the presets in the list below. Its value must match this test,
  // or the number and unit fields would not appear.
  const autre = useValeurs(de, ({ preset }) => preset === "autre");
  return (
    <>
      <ChampDe
        de={de}
        nom="preset"
        libelle={traduire("Validité")}
        aide={traduire("Comptée depuis le jour de la vente.")}
      >
        {(champ) => (
          <SaisieListe {...champ}>
            {VALIDITES_FORFAIT.map(({ id, validite }) => (
              <option key={id} value={id}>
                {texteValidite(validite)}
              </option>
            ))}
            <option value="autre">{traduire("Autre durée…")}</option>
          </SaisieListe>
        )}
      </ChampDe>
      {autre && (
        <div className="deux-champs">
          <ChampDe de={de} nom="nombre" libelle={traduire("Durée")}>
            {(champ) => <SaisieDecimale {...champ} decimales={0} max={999} />}
          </ChampDe>
          <ChampDe de={de} nom="unite" libelle={traduire("Unité")}>
            {({ valeur, onChange }) => (
              <ListeDeroulante
                value={valeur}
                onChange={({ target }) => onChange(target.value as SaisieForfait["unite"])}
              >
                {UNITES.map(({ id, libelle }) => (
                  <option key={id} value={id}>
                    {libelle}
                  </option>
                ))}
              </ListeDeroulante>
            )}
          </ChampDe>
        </div>
      )}
    </>
  );
}

/** What a session is worth, and what the client saves. */
function Resume({ de }: { de: Formulaire<SaisieForfait> }) {
  const { produits } = useListes();
  // Subscribes to all the values, as the figures depend on the price, the formula and the services
  // together.
  const saisie = useValeurs(de, (valeurs) => valeurs);
  const chiffres = chiffresForfait(saisie, produits);
  // With no figures to give, the summary is left out rather than shown half filled.
  if (!chiffres) return null;
  // carte is compared with the package price, and the saving is mentioned only if it is above it:
  // 50 000 against 40 000 shows a saving of 10 000, while equal amounts show none.
  const { total, valeurSeance, carte } = chiffres;
  // The price is read from the form as typed, while the other amounts are computed by
  // chiffresForfait.
  const { prix } = saisie;
  return (
    <Encart>
      <p>
        {traduire("{seances} pour {prix} : une séance vaut {valeur} (base des commissions).", {
          seances: traduirePluriel(total, "{n} séance", "{n} séances"),
          prix: montantDansPhrase(prix),
          valeur: montantDansPhrase(valeurSeance),
        })}
      </p>
      {carte > prix && (
        <p className="mt-1">
          {traduire("Au prix de la carte : {carte}, soit {economie} d’économie pour le client.", {
            carte: montantDansPhrase(carte),
            economie: montantDansPhrase(carte - prix),
          })}
        </p>
      )}
    </Encart>
  );
}
