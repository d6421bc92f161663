/*
 * Provides the dialogs that act on the bills of a table: naming one, adding one, choosing which to
 * open and merging one into another. The naming dialog is the base of the adding one, which only
 * fixes its texts, and the choosing dialog turns into the adding one when the user asks for one
 * more bill. The choosing and merging dialogs work out their bills during render from the lists
 * given by useListes. None of the dialogs writes data itself: an id, a trimmed name or a whole
 * bill goes to a callback, and the caller does the rest.
 */
import { Merge, Plus, ReceiptText, UserRoundPlus } from "lucide-react";
import { useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { Table } from "@/core/data/documents/catalogue";
import type { Commande } from "@/core/data/documents/ventes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { compterArticles } from "@/core/settings/nombres";
import { premierMot } from "@/core/settings/textes";
import { additionsTable } from "@/domain/orders/additionsEnCours";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { libelleAddition, nomApresTable, nomTable } from "@/domain/orders/libellesCommandes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { quantiteArticles } from "@/domain/service/envoisCaisse";
import { additionsAReunir } from "@/domain/service/tablesSalle";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { Refus } from "@/ui/blocks/Refus";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { useFormulaire } from "@/ui/forms/useFormulaire";

interface ProprietesNom {
  titre: string;
  description: string;
  /**
   * Name the field starts with. Left out, the field starts empty.
   */
  initial?: string;
  /** Text of the button that confirms. */
  action: string;
  /** The trimmed name, possibly empty. */
  onValider: (nom: string) => unknown;
  onFermer: () => void;
}

/**
 * Trimming happens on submit and not while typing: "  Awa " reaches onValider as "Awa", and three
 * spaces arrive as an empty name. No check refuses an empty name, because the field is optional
 * and the help text promises that the bill then keeps its number. The limit of 40 characters
 * applies to the text as typed, outer spaces included.
 */
export function FenetreNomAddition({
  titre,
  description,
  initial = "",
  action,
  onValider,
  onFermer,
}: ProprietesNom) {
  const formulaire = useFormulaire({
    bref: true,
    depart: () => ({ nom: initial }),
    // Returns the result of onValider instead of dropping it, so that a promise from the caller
    // reaches useFormulaire.
    enregistrer: ({ nom }) => onValider(nom.trim()),
  });
  return (
    <FenetreFormulaire
      de={formulaire}
      titre={titre}
      description={description}
      icone={UserRoundPlus}
      onFermer={onFermer}
      action={action}
    >
      <ChampDe
        de={formulaire}
        nom="nom"
        libelle={traduire("Nom du client (facultatif)")}
        aide={traduire("Sans nom, l’addition garde son numéro.")}
      >
        {(champ) => (
          <SaisieTexte
            {...champ}
            autoFocus
            maxLength={40}
            placeholder={traduire("Ex. : Awa, chemise bleue, place 4")}
          />
        )}
      </ChampDe>
    </FenetreFormulaire>
  );
}

interface ProprietesNouvelle {
  /** Name of the table. */
  table: string;
  /**
   * Passed on as it is to FenetreNomAddition, so it receives the name already trimmed.
   */
  onValider: (nom: string) => unknown;
  onFermer: () => void;
}

/** One more customer at the table, who orders and pays apart. */
export const FenetreNouvelleAddition = ({ table, ...reste }: ProprietesNouvelle) => (
  <FenetreNomAddition
    {...reste}
    titre={traduire("Nouvelle addition · {table}", { table })}
    description={traduire("Un client de plus à la table, qui commande et paie à part.")}
    action={traduire("Créer l’addition")}
  />
);

interface ProprietesChoix {
  /**
   * The id finds the bills, and the name serves only for the titles.
   */
  table: Pick<Table, "_id" | "nom">;
  /**
   * Receives the id of the clicked bill. The window does not call onFermer afterwards, so closing
   * it is up to the caller.
   */
  onOuvrir: (commandeId: string) => void;
  /**
   * Receives the trimmed name once the dialog for a new bill is submitted, not when the footer
   * button is clicked.
   */
  onNouvelle: (nom: string) => void;
  onFermer: () => void;
}

/** Which of the open bills of a table to go to. */
export function FenetreChoixAddition({ table, onOuvrir, onNouvelle, onFermer }: ProprietesChoix) {
  // Both hooks stay above the early return, since React needs the same hooks in the same order on
  // each render.
  const donnees = useListes();
  const [nouvelle, setNouvelle] = useState(false);
  // The dialog for a new bill takes the place of the list instead of opening over it. Nothing sets
  // the flag back to false, so closing that dialog calls the same onFermer as the list and does
  // not lead back to it.
  if (nouvelle)
    return <FenetreNouvelleAddition table={nomTable(table.nom)} onValider={onNouvelle} onFermer={onFermer} />;

  // With no open bill the list is simply empty, and the footer button still lets the user create
  // one.
  const additions = additionsTable(donnees, table._id);
  return (
    <Fenetre
      titre={traduire("Table {table}", { table: nomApresTable(table.nom) })}
      description={traduirePluriel(additions.length, "{n} addition en cours", "{n} additions en cours")}
      icone={ReceiptText}
      onFermer={onFermer}
      pied={
        <Bouton icone={Plus} className="w-full" onClick={() => setNouvelle(true)}>
          {traduire("Nouvelle addition")}
        </Bouton>
      }
    >
      <ul className="flex flex-col gap-2">
        {additions.map((commande) => {
          const { _id, creeLe, serveurId } = commande;
          // Lines with a parentId belong to another line and must not count as articles: one main
          // line with three attached lines goes to quantiteArticles as a single line. The amount
          // shown beside it does not use this filtered list, as totauxCommande works from the id
          // of the bill.
          const principales = lignesActives(donnees, _id).filter(({ parentId }) => !parentId);
          return (
            <li key={_id}>
              <button
                type="button"
                onClick={() => onOuvrir(_id)}
                className="flex w-full items-center gap-4 rounded-xl border border-trait px-4 py-3 text-left transition-colors hover:border-trait-fort hover:bg-surface-2"
              >
                <span className="min-w-0 flex-1">
                  <span className="block truncate font-semibold">{libelleAddition(donnees, commande)}</span>
                  <span className="block text-petit leading-5 text-encre-3">
                    {traduire("Ouverte à {heure} par {nom}", {
                      heure: formaterHeure(creeLe),
                      nom: nomUtilisateur(donnees, serveurId),
                    })}
                    {" · "}
                    {compterArticles(quantiteArticles(principales))}
                  </span>
                </span>
                <Montant valeur={totauxCommande(donnees, _id).net} className="text-titre font-semibold" />
              </button>
            </li>
          );
        })}
      </ul>
    </Fenetre>
  );
}

interface ProprietesReunir {
  /** Bill that takes the other one in. */
  commande: Commande;
  /** Its label. */
  nom: string;
  /** May fail: the window shows why. */
  onConfirmer: (choisie: Commande) => unknown;
  onFermer: () => void;
}

/**
 * The direction matters: `commande` is the bill that stays, and the one picked here is handed to
 * onConfirmer. While the confirmation runs, `occupe` is passed to both the window and the button,
 * and a failure appears above the button through `erreur`.
 */
export function FenetreReunirAddition({ commande, nom, onConfirmer, onFermer }: ProprietesReunir) {
  const donnees = useListes();
  // Holds the id and not the bill, so each render looks the bill up again in the current
  // candidates.
  const [choisieId, setChoisieId] = useState<string>();
  const { occupe, erreur, confirmer } = useConfirmation();
  const candidates = additionsAReunir(donnees, commande._id);
  // Undefined before the first choice, and again if the chosen bill is no longer among the
  // candidates. The button is then disabled and its label asks for a choice, so a bill that has
  // left the list can't be confirmed.
  const choisie = candidates.find((candidate) => candidate.commande._id === choisieId);
  return (
    <Fenetre
      titre={traduire("Réunir une addition à {nom}", { nom })}
      description={traduire(
        "L’addition choisie rejoint celle de {nom} : ses articles et ses paiements suivent.",
        { nom },
      )}
      icone={Merge}
      taille="xl"
      retenue={occupe}
      onFermer={onFermer}
      pied={
        <>
          <Refus className="w-full">{erreur}</Refus>
          <Bouton
            variante="principal"
            taille="lg"
            className="w-full"
            chargement={occupe}
            disabled={!choisie}
            onClick={() => choisie && confirmer(() => onConfirmer(choisie.commande))}
          >
            {choisie
              ? traduire("Réunir {source} à {cible}", { source: choisie.libelle, cible: nom })
              : traduire("Choisissez une addition")}
          </Bouton>
        </>
      }
    >
      {candidates.length > 0 ? (
        <GroupeChoix
          libelle={traduire("Choisissez une addition")}
          className="grid-cols-2 sm:grid-cols-3"
          options={candidates.map(({ commande: { _id, serveurId }, libelle }) => ({
            id: _id,
            libelle,
            detail: (
              <span className="chiffres">
                {formaterMontant(totauxCommande(donnees, _id).net)} ·{" "}
                {premierMot(nomUtilisateur(donnees, serveurId))}
              </span>
            ),
          }))}
          valeur={choisieId}
          onChoisir={setChoisieId}
        />
      ) : (
        <Encart>{traduire("Aucune autre addition en cours.")}</Encart>
      )}
    </Fenetre>
  );
}
