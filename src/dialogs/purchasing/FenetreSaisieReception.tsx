/*
 * Takes in a delivery, from its origin and lines to the packaging handed back, and writes it
 * through one call to enregistrerReception. The sections share a single form, so the lines typed
 * in one feed the packaging exchange and the total in the footer. Checking, saving and totalling
 * all go through lignesRecues and therefore count the same lines. After saving, a named supplier
 * and the right to order lead to the invoice window, which replaces this one; otherwise the window
 * closes.
 */
import { PackagePlus } from "lucide-react";
import { type ComponentProps, useState } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { compterArticles } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import type { EtatBonCommande } from "@/domain/purchasing/bonsCommande";
import { aDesDoublons, type LigneRecue, lignesAvecEmballages } from "@/domain/purchasing/lignesAchat";
import { lignesLivrees } from "@/domain/purchasing/receptions";
import { emballagesRecus } from "@/domain/stock/emballages";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerReception } from "@/writers/purchasing/receptions";
import { TitresAchat } from "./ChampsAchat";
import { ChoixBonLivre } from "./ChoixBonLivre";
import { EchangeEmballages } from "./EchangeEmballages";
import { FenetreFactureFournisseur } from "./FenetreFactureFournisseur";
import { LigneReception } from "./LigneReception";
import { LignesArticles } from "./LignesArticles";
import { NouveauProduitRecu } from "./NouveauProduitRecu";
import {
  bonAvance,
  consigneDue,
  emballagesRendus,
  ligneDeLivraison,
  lignesRecues,
  type ReceptionSaisie,
  valeursReception,
} from "./receptionSaisie";
import { SaisieFournisseur } from "./SaisieFournisseur";

interface Proprietes {
  /** The only article expected, until others are added. */
  articleId?: string;
  /** The order that is delivered. */
  bon?: EtatBonCommande;
  onFermer: () => void;
}

/** Brings a delivery into the stock, with its prices, lots, serial numbers and returnable packaging. */
export function FenetreSaisieReception({ articleId, bon: attendu, onFermer }: Proprietes) {
  const articles = useStore(donneesLocales, (donnees) => donnees.articles);
  const role = useRole();
  // Holds the props of the invoice window. Undefined means the delivery is still being entered;
  // setting it swaps one window for the other.
  const [aFacturer, setAFacturer] = useState<ComponentProps<typeof FenetreFactureFournisseur>>();
  const formulaire = useFormulaire<ReceptionSaisie>({
    // The order and the article only provide the starting values; afterwards the form is what
    // counts, and the order in it may be another one.
    depart: () => valeursReception(attendu, articleId),
    // One message at a time for the lines: a duplicate is reported first, and the absence of any
    // received line only when there is no duplicate.
    verifier: ({ lignes }) => ({
      lignes:
        (aDesDoublons(lignes, indexerParId(articles)) &&
          traduire(
            "Un article apparaît deux fois avec le même lot : regroupez les quantités sur une seule ligne.",
          )) ||
        (!lignesRecues(lignes).length && traduire("Indiquez les articles reçus et leur quantité.")),
    }),
    // Kept apart from the refusals of verifier, and concerns only a delivery tied to an order.
    // Without an order the result is false.
    avertir: ({ bon }) => ({
      lignes:
        !!bon &&
        bonAvance(bon) &&
        traduire(
          "Ce bon vient d’être réceptionné ou clôturé sur un autre appareil : vérifiez que cette livraison n’est pas déjà au stock.",
        ),
    }),
    enregistrer: async (livraison, cle) => {
      // The same filtered lines serve to find the packaging, to write the delivery and to word the
      // notice.
      const recues = lignesRecues(livraison.lignes);
      const recus = emballagesRecus(
        recues.map(({ mouvement }) => mouvement),
        articles,
      );
      // A name made of spaces counts as no supplier, which also rules out the invoice step further
      // down.
      const fournisseur = livraison.fournisseur.trim() || undefined;
      const reference = livraison.reference.trim() || undefined;
      // Packaging that came in is merged into the lines, while what goes back is passed
      // separately. A balanced exchange gives a deposit of 0, written as undefined; a negative
      // one, such as -500, is kept because it is money to recover.
      const receptionId = await enregistrerReception(
        {
          lignes: lignesAvecEmballages(recues, recus),
          fournisseur,
          reference,
          bonId: livraison.bon?.bon._id,
          consigne: consigneDue(recus, livraison.rendus) || undefined,
        },
        emballagesRendus(recus, livraison.rendus),
        auteurCourant(),
        cle,
      );
      // Describes recues, not the merged lines, so packaging added for the write is not presented
      // as something the user entered.
      notifier(traduire("Réception enregistrée"), { detail: resume(recues, fournisseur) });
      // An invoice needs a supplier to be owed to and a user with the right to order. Without
      // either, the delivery is complete as it stands.
      if (!fournisseur || !aDroit(role, "stock.commande")) return onFermer();
      // The invoice is filled in from the delivery.
      await relireDonnees();
      // Closing is handed over as well: the invoice window now ends the whole operation, whether
      // the invoice is entered or put off.
      setAFacturer({ fournisseur, receptionId, onFermer });
    },
  });
  // Taken from the form and not from the prop, so title and description follow an order picked
  // inside the window.
  const bon = useValeurs(formulaire, (livraison) => livraison.bon?.bon);
  // Placed after all the hooks, since React requires the same hooks to run at each render of a
  // component.
  if (aFacturer) return <FenetreFactureFournisseur {...aFacturer} />;

  // The choice of an order appears only when the window was opened with neither an order nor an
  // article. The lines need at least one existing article, except for an administrator, who can
  // create products from within the list.
  return (
    <Fenetre
      forme="panneau"
      taille="xxl"
      icone={PackagePlus}
      titre={
        bon
          ? traduire("Réception du bon {numero}", { numero: bon.numero })
          : traduire("Réception de marchandise")
      }
      description={
        bon
          ? joindre(
              bon.fournisseur,
              traduire(
                "les quantités reprennent ce qui reste à livrer ; corrigez-les selon la livraison réelle.",
              ),
            )
          : traduire(
              "Saisissez le bon de livraison : les quantités s'ajoutent au stock dès l'enregistrement.",
            )
      }
      onFermer={onFermer}
      pied={
        <>
          <Total de={formulaire} />
          <PiedFormulaire de={formulaire} onAnnuler={onFermer} className="">
            {traduire("Enregistrer la réception")}
          </PiedFormulaire>
        </>
      }
    >
      <CadreFormulaire de={formulaire}>
        {!attendu && !articleId && <ChoixBonLivre de={formulaire} />}
        <Origine de={formulaire} />
        {articles.length || aDroit(role, "admin") ? (
          <Lignes de={formulaire} />
        ) : (
          <Encart>{traduire("Aucun article de stock : créez-les d'abord depuis la page Stock.")}</Encart>
        )}
        <EchangeEmballages de={formulaire} />
        <AvisMarche de={formulaire} />
      </CadreFormulaire>
    </Fenetre>
  );
}

/**
 * Reads the articles straight from the store, so it can be called while saving as well as from the
 * footer.
 */
const compterRecus = (recues: readonly LigneRecue[]): string =>
  compterArticles(
    lignesLivrees(
      recues.map(({ mouvement }) => mouvement),
      donneesLocales.getState().articles,
    ),
  );

function resume(recues: readonly LigneRecue[], fournisseur: string | undefined): string {
  // Two names are enough to tell one line from several: a defined autre means at least two.
  const [seule, autre] = recues;
  // Several lines, or none, give a count and the supplier. A single line of 6 names its article
  // with the quantity 6 and its unit, and leaves the supplier out.
  if (!seule || autre) return joindre(compterRecus(recues), fournisseur);
  const { article, mouvement } = seule;
  return traduire("{quantite} de {article}", {
    quantite: quantiteAvecUnite(mouvement.quantite, article.unite),
    article: article.nom,
  });
}

interface De {
  de: Formulaire<ReceptionSaisie>;
}

const Origine = ({ de }: De) => (
  <div className="grid gap-4 sm:grid-cols-2">
    <ChampDe de={de} nom="fournisseur" libelle={traduire("Fournisseur")} aide={traduire("Facultatif.")}>
      {(champ) => <SaisieFournisseur {...champ} />}
    </ChampDe>
    <ChampDe
      de={de}
      nom="reference"
      libelle={traduire("N° du bon de livraison")}
      aide={traduire("Facultatif.")}
    >
      {(champ) => <SaisieTexte {...champ} maxLength={40} />}
    </ChampDe>
  </div>
);

/** Where the money of a purchase without a supplier is looked for. */
function AvisMarche({ de }: De) {
  // Selects a yes or no instead of the text, so the notice redraws when the name appears or
  // disappears and not at each letter. Spaces alone count as no name.
  const nomme = useValeurs(de, ({ fournisseur }) => fournisseur.trim() !== "");
  return nomme ? null : (
    <Encart>
      {traduire(
        "Sans fournisseur (achat au marché) : la comptabilité compte cet achat une fois, avec la sortie « Achat » de la caisse du même jour. Sans sortie, il reste à payer.",
      )}
    </Encart>
  );
}

function Lignes({ de }: De) {
  const role = useRole();
  // Two separate permissions shape the list: seeing costs governs the price part of the titles and
  // lines, and the administrator right adds the creation of a product.
  const couts = voitCouts(role);
  return (
    <ChampDe groupe de={de} nom="lignes" libelle={traduire("Articles")}>
      {({ valeur: lignes, onChange }) => (
        <>
          <TitresAchat couts={couts} prix={traduire("Prix d'achat")} />
          <LignesArticles
            lignes={lignes}
            onChange={onChange}
            nouvelle={ligneDeLivraison}
            prevues={!!de.etat.getState().valeurs.bon}
            ajout={aDroit(role, "admin") ? (ajouter) => <NouveauProduitRecu onCree={ajouter} /> : undefined}
            className="flex flex-col gap-3 lg:gap-0 lg:divide-y lg:divide-trait lg:border-y lg:border-trait"
          >
            {(ligne) => <LigneReception {...ligne} couts={couts} autres={lignes} />}
          </LignesArticles>
        </>
      )}
    </ChampDe>
  );
}

function Total({ de }: De) {
  const couts = voitCouts(useRole());
  // Only the lines that would be saved are counted, so the footer announces what saving will
  // record.
  const recues = lignesRecues(useValeurs(de, ({ lignes }) => lignes));
  // The count is shown to everyone; the sum is added only for roles that may see costs, and only
  // above zero, so lines without prices do not show a total of 0.
  const total = sommeDe(recues, (recue) => recue.total);
  return (
    <p role="status" className="chiffres mr-auto text-petit text-encre-2">
      {joindre(compterRecus(recues), couts && total > 0 && formaterMontant(total))}
    </p>
  );
}
