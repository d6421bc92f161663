/*
 * Collects a request to the manager, either articles to buy or money to take out of the till, and
 * hands it to creerDemandeAchat. One form state serves both kinds: nature selects the fields that
 * are drawn, and switching leaves the values of the other kind in place. An article typed but not
 * yet added counts as a line both when checking and when sending, so the two see the same request.
 * Once the request is written, the user is notified and the window closes.
 */
import { ClipboardPen, HandCoins, ShoppingBasket } from "lucide-react";
import type { Article } from "@/core/data/documents/catalogue";
import type { DemandeAchat } from "@/core/data/documents/stock";
import { nouvelId } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterMontant, sansCoupure } from "@/core/settings/formats";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { texteLignesDemande, verifierDemandeAchat } from "@/domain/purchasing/demandesAchat";
import { exemple, motsDuMetier } from "@/domain/settings/motsMetier";
import { Encart } from "@/ui/blocks/Encart";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { creerDemandeAchat } from "@/writers/purchasing/demandesAchat";
import { AjoutArticlesDemande } from "./AjoutArticlesDemande";
import { type LigneDemandeSaisie, LignesDemande, lignesDemandees } from "./LignesDemande";

/**
 * The fields of both kinds live side by side, whichever nature is chosen; motif is shared by the
 * two.
 */
interface Saisie {
  nature: DemandeAchat["nature"];
  lignes: readonly LigneDemandeSaisie[];
  /** Typed, and not yet added to the lines. */
  autre: string;
  montant: number;
  /** Note for the manager, or purpose of the expense. */
  motif: string;
}

/**
 * A free line has no articleId. It gets a fresh key, so two lines typed with the same name remain
 * distinct.
 */
const ligneLibre = (nom: string): LigneDemandeSaisie => ({ cle: nouvelId(), nom: nom.trim(), quantite: 1 });

/**
 * The article's id doubles as the key of the line. The quantity starts at one pack: a pack of 12
 * gives 12, while an article without a pack, or with a pack quantity of 0, gives 1.
 */
const ligneArticle = ({ _id, nom, conditionnement }: Article): LigneDemandeSaisie => ({
  cle: _id,
  articleId: _id,
  nom,
  quantite: conditionnement?.quantite || 1,
});

/** What was typed without being added is asked for too. */
const toutesLignes = ({ lignes, autre }: Saisie) =>
  lignesDemandees(autre.trim() ? [...lignes, ligneLibre(autre)] : lignes);

interface Proprietes {
  /** Station that asks. */
  station?: string;
  onFermer: () => void;
}

/** Asks the manager for something to buy, or for money out of the till. */
export function FenetreDemandeGerant({ station, onFermer }: Proprietes) {
  const formulaire = useFormulaire<Saisie>({
    depart: () => ({ nature: "achat", lignes: [], autre: "", montant: 0, motif: "" }),
    // Checks the lines as they would be sent, so a lone article still sitting in the text box is
    // part of what is judged.
    verifier: (saisie) => verifierDemandeAchat({ ...saisie, lignes: toutesLignes(saisie) }),
    enregistrer: async (saisie, cle) => {
      const { nature, montant, motif } = saisie;
      // Worked out again, since the form still holds autre apart from the lines. A pending free
      // line gets a new key at each call, so its key here differs from the one seen by the check.
      const lignes = toutesLignes(saisie);
      // The document id is derived from the form's key: as long as that key is unchanged, a second
      // attempt names the same request instead of another one.
      await creerDemandeAchat(
        { nature, lignes, montant, motif, poste: station },
        auteurCourant(),
        `demande_achat:${cle}`,
      );
      // Reached only once the write has succeeded; a failure skips both this notice and the
      // closing. A purchase is summed up by its lines, an expense by its amount and purpose.
      notifier(traduire("Demande envoyée au gérant"), {
        detail:
          nature === "achat"
            ? texteLignesDemande(lignes, " ")
            : joindre(formaterMontant(montant), motif.trim()),
      });
      onFermer();
    },
  });
  const nature = useValeurs(formulaire, (valeurs) => valeurs.nature);
  return (
    <FenetreFormulaire
      de={formulaire}
      taille="xl"
      icone={ClipboardPen}
      titre={traduire("Nouvelle demande au gérant")}
      description={sansCoupure(
        traduire("Le gérant la valide, la change ou la rejette ; vous voyez sa réponse dans « Demandes »."),
      )}
      onFermer={onFermer}
      action={traduire("Envoyer la demande¦gérant")}
    >
      <GroupeChoix
        libelle={traduire("Type de demande")}
        valeur={nature}
        onChoisir={(choisie) => formulaire.changer({ nature: choisie })}
        options={[
          {
            id: "achat",
            libelle: traduire("Achat"),
            detail: traduire("Articles à commander"),
            icone: ShoppingBasket,
          },
          {
            id: "depense",
            libelle: traduire("Dépense"),
            detail: traduire("Argent à sortir de la caisse"),
            icone: HandCoins,
          },
        ]}
      />
      {nature === "achat" ? <Achat de={formulaire} station={station} /> : <Depense de={formulaire} />}
    </FenetreFormulaire>
  );
}

/**
 * The lines go through the onChange of their field, but autre is a separate value of the form and
 * goes through de.changer. Free lines put undefined into the set of chosen articles, which matches
 * no article id.
 */
function Achat({ de, station }: { de: Formulaire<Saisie>; station: string | undefined }) {
  const autre = useValeurs(de, (valeurs) => valeurs.autre);
  return (
    <>
      <ChampDe groupe de={de} nom="lignes" libelle={traduire("Articles")}>
        {({ valeur: lignes, onChange }) => (
          <div className="flex flex-col gap-4">
            {lignes.length > 0 && <LignesDemande lignes={lignes} onChange={onChange} />}
            <AjoutArticlesDemande
              station={station}
              choisis={new Set(lignes.map(({ articleId }) => articleId))}
              onArticle={(article) => onChange([...lignes, ligneArticle(article)])}
              autre={autre}
              onAutre={(texte) => de.changer({ autre: texte })}
              onAjouterAutre={() => {
                // Line and text box change in one update. Done in two steps, toutesLignes could
                // see the text both as a line and as pending, and ask for it twice. A blank text
                // adds nothing.
                if (autre.trim()) de.changer({ lignes: [...lignes, ligneLibre(autre)], autre: "" });
              }}
            />
          </div>
        )}
      </ChampDe>
      <ChampDe
        de={de}
        nom="motif"
        libelle={traduire("Note pour le gérant")}
        aide={traduire("Facultative : pour quand, pourquoi.")}
      >
        {(champ) => (
          <SaisieLongue
            {...champ}
            rows={2}
            maxLength={300}
            placeholder={traduire("Ex. : pour le week-end, il n’en reste que 2")}
          />
        )}
      </ChampDe>
    </>
  );
}

/**
 * The purpose is written to the same motif value as the note of a purchase, so a text typed for
 * one kind is still there after switching to the other. The placeholder takes its examples from
 * the establishment's line of business.
 */
const Depense = ({ de }: { de: Formulaire<Saisie> }) => (
  <>
    <ChampDe de={de} nom="montant" libelle={traduire("Montant")}>
      {(champ) => <SaisieSomme {...champ} grand />}
    </ChampDe>
    <ChampDe de={de} nom="motif" libelle={traduire("À quoi sert la dépense")}>
      {(champ) => (
        <SaisieLongue
          {...champ}
          rows={2}
          maxLength={300}
          placeholder={exemple(motsDuMetier(reglagesEtablissement().secteur).achats.map(traduireStocke))}
        />
      )}
    </ChampDe>
    <Encart>{traduire("Validée par le gérant, la dépense est payée par la caisse, sans autre code.")}</Encart>
  </>
);
