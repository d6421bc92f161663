/*
 * Opens a new bale on a category, closing the one already open there if there is one. The form
 * starts on a likely category, checks name, category and cost, then builds the bale and hands it
 * to the writer along with the report of the bale it replaces. That replaced bale is looked up
 * twice by the same function: live, to warn while the form is being filled in, and again at the
 * moment of saving. Both go by the category, so at most one bale is replaced.
 */
import { Shirt } from "lucide-react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { OptionsCategories } from "@/dialogs/categories/OptionsCategories";
import { balleOuverte, bilanBalles, numeroBalle } from "@/domain/stock/balles";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { BoutonFormulaire, CadreFormulaire, ResumeRefus } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { ouvrirBalle } from "@/writers/stock/inventaires";

interface Ouverture {
  nom: string;
  categorieId: string;
  cout: number;
  fournisseur: string;
  /**
   * Optional estimate. An empty field and a 0 both end up as undefined in the saved bale.
   */
  pieces: number | undefined;
}

/** The bale whose place a new one takes, as it stands. */
function balleRemplacee(categorieId: string) {
  // Reads the store directly instead of subscribing, so that it can be called from the save as
  // well as from a selector.
  const donnees = donneesLocales.getState();
  const ouverte = balleOuverte(donnees.balles, donnees.finsBalles, categorieId);
  // Undefined when no bale is open on the category. Otherwise the open bale is matched by id to
  // its report, which adds the sales figures that the bale itself doesn't hold.
  return ouverte && bilanBalles(donnees).find(({ balle }) => balle._id === ouverte._id);
}

/**
 * Picks the category the form starts on. With no category at all it gives an empty id, which the
 * form's check then refuses.
 */
function categorieDepart(): string {
  const { categories } = donneesLocales.getState();
  // The name is lowered first, so "Friperie" matches through "fripe". Failing a match, the first
  // category is taken.
  const friperie = categories.find(({ nom }) => nom.toLowerCase().includes("fripe"));
  return (friperie ?? categories[0])?._id ?? "";
}

export function FenetreOuvrirBalle({ onFermer }: { onFermer: () => void }) {
  const formulaire = useFormulaire<Ouverture>({
    depart: () => ({
      nom: "",
      categorieId: categorieDepart(),
      cout: 0,
      fournisseur: "",
      pieces: undefined,
    }),
    // Each field gets false when it is fine or a message when it isn't. A name made of spaces is
    // refused, and so is a cost of 0, the starting value.
    verifier: ({ nom, categorieId, cout }) => ({
      nom: !nom.trim() && traduire("Indiquez le nom de la balle."),
      categorieId: !categorieId && traduire("Choisissez une catégorie."),
      cout: !cout && traduire("Indiquez le coût de la balle."),
    }),
    enregistrer: async ({ nom, categorieId, cout, fournisseur, pieces }, cle) => {
      // Numbered at the time of saving, not when the form opens, so that bales which reached the
      // store in the meantime are taken into account.
      const numero = numeroBalle(donneesLocales.getState().balles);
      // Texts are trimmed, and an optional field left blank becomes undefined instead of an empty
      // string.
      const balle = {
        numero,
        nom: nom.trim(),
        categorieId,
        cout,
        fournisseur: fournisseur.trim() || undefined,
        pieces: pieces || undefined,
      };
      // The id is built from the form's key, so a repeat with the same key aims at the same
      // document. The replaced bale is looked up afresh, which lets its result include sales made
      // since the warning was first shown.
      await ouvrirBalle(balle, auteurCourant(), `balle:${cle}`, balleRemplacee(categorieId));
      notifier(traduire("Balle {numero} ouverte", { numero }), {
        detail: joindre(balle.nom, formaterMontant(cout)),
      });
      // Reached only once the write has succeeded; a failure leaves the form open with what was
      // typed.
      onFermer();
    },
  });
  return (
    <Fenetre
      forme="panneau"
      icone={Shirt}
      titre={traduire("Ouvrir une balle")}
      description={traduire(
        "Les pièces de la catégorie vendues à partir de maintenant reviennent à cette balle.",
      )}
      onFermer={onFermer}
      pied={
        <>
          <ResumeRefus de={formulaire} />
          <BoutonFormulaire de={formulaire}>{traduire("Ouvrir la balle")}</BoutonFormulaire>
        </>
      }
    >
      <CadreFormulaire de={formulaire}>
        <ChampDe de={formulaire} nom="nom" libelle={traduire("Nom de la balle")}>
          {(champ) => (
            <SaisieTexte
              {...champ}
              autoFocus
              maxLength={60}
              placeholder={traduire("Ex. : Chemises homme, 1er choix")}
            />
          )}
        </ChampDe>
        <ChampDe
          de={formulaire}
          nom="categorieId"
          libelle={traduire("Catégorie vendue")}
          aide={traduire("Les articles de cette catégorie, souvent à prix libre.")}
        >
          {(champ) => (
            <SaisieListe {...champ}>
              <OptionsCategories />
            </SaisieListe>
          )}
        </ChampDe>
        <AvisRemplacee de={formulaire} />
        <ChampDe
          de={formulaire}
          nom="cout"
          libelle={traduire("Coût de la balle")}
          aide={traduire("Prix d’achat et transport.")}
        >
          {(champ) => <SaisieSomme {...champ} />}
        </ChampDe>
        <div className="grid gap-4 sm:grid-cols-2">
          <ChampDe
            de={formulaire}
            nom="fournisseur"
            libelle={traduire("Fournisseur")}
            aide={traduire("Facultatif")}
          >
            {(champ) => (
              <SaisieTexte {...champ} maxLength={60} placeholder={traduire("Ex. : Mboppi, Dantokpa")} />
            )}
          </ChampDe>
          <ChampDe
            de={formulaire}
            nom="pieces"
            libelle={traduire("Pièces estimées")}
            aide={traduire("Facultatif : pour suivre ce qui reste.")}
          >
            {(champ) => <SaisieDecimale {...champ} decimales={0} max={99_999} />}
          </ChampDe>
        </div>
      </CadreFormulaire>
    </Fenetre>
  );
}

/**
 * Warns that saving will close another bale. It follows the category chosen in the form and
 * disappears when nothing is open there.
 */
function AvisRemplacee({ de }: { de: Formulaire<Ouverture> }) {
  const categorieId = useValeurs(de, (valeurs) => valeurs.categorieId);
  // The selector ignores the state it receives because `balleRemplacee` reads the store itself.
  // Going through `useStore` is still needed: without the subscription, a sale or a bale arriving
  // later would leave the warning out of date.
  const remplacee = useStore(donneesLocales, () => balleRemplacee(categorieId));
  if (!remplacee) return null;
  const { balle, ca } = remplacee;
  return (
    <Encart ton="alerte">
      {traduire(
        "La balle {numero} ({nom}) est encore ouverte sur cette catégorie : elle sera clôturée, avec {montant} vendus pour un coût de {cout}.",
        {
          numero: balle.numero,
          nom: balle.nom,
          montant: montantDansPhrase(ca),
          cout: montantDansPhrase(balle.cout),
        },
      )}
    </Encart>
  );
}
