/*
 * Lets staff pick another table for a bill, then records the move. The window offers the tables of
 * the room grouped by zone, without the current one, and stores just the id of the pick.
 * Confirming passes the picked table to `onConfirmer` through `useConfirmation`, whose busy state
 * holds the window and whose error is shown above the button. `confirmerDeplacementTable` does the
 * writing apart from the window: it reads the local data, records the transfer, reads the data
 * again and then tells the user.
 */
import { ArrowRightLeft } from "lucide-react";
import { useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { Table } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { IdDe } from "@/core/data/documents/commun";
import type { Commande } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { premierMot } from "@/core/settings/textes";
import { prochainNumeroTable, tableDeCommande } from "@/domain/orders/commandes";
import { nomApresTable, nomTable } from "@/domain/orders/libellesCommandes";
import { parZone, type TableSalle, tablesSalle } from "@/domain/service/tablesSalle";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { transfererCommande } from "@/writers/orders/commandes";

interface Proprietes {
  /** `nom` is the full label: the table and, where it needs one, the bill. */
  tableActuelle: Pick<Table, "_id" | "nom">;
  /** May fail: the window shows why. */
  onConfirmer: (cible: Table) => unknown;
  onFermer: () => void;
}

/** Chooses the table to which the customers of a bill go. */
export function FenetreDeplacerTable({ tableActuelle, onConfirmer, onFermer }: Proprietes) {
  const donnees = useListes();
  // Keeps the id and not the table, so that the lookup below works on the data of the current
  // render and not on a copy from the time of the tap.
  const [choisieId, setChoisieId] = useState<string>();
  const { occupe, erreur, confirmer } = useConfirmation();
  const tables = tablesSalle(donnees).filter(({ table }) => table._id !== tableActuelle._id);
  // Undefined before a pick, and again if the picked table drops out of the list while the window
  // is open. The button is then disabled and asks for a table, so `onConfirmer` does not get a
  // table that is no longer offered.
  const choisie = tables.find(({ table }) => table._id === choisieId);
  return (
    <Fenetre
      titre={traduire("Déplacer la table {table}", { table: nomApresTable(tableActuelle.nom) })}
      description={traduire(
        "Les clients changent de place : l’addition, ses articles et ses paiements suivent. Vers une table occupée, elle s’ajoute à part de celles déjà ouvertes.",
      )}
      icone={ArrowRightLeft}
      taille="xl"
      retenue={occupe}
      onFermer={onFermer}
      pied={
        <>
          {choisie?.commande && (
            <Encart ton="info" className="w-full">
              {traduire(
                "{table} a déjà {n} addition(s) : celle-ci s’y ajoute à part, avec son nom ou le numéro suivant. Pour tout mettre sur une seule addition, utilisez « Réunir ».",
                { table: nomTable(choisie.table.nom), n: choisie.additions.length },
              )}
            </Encart>
          )}
          <Refus className="w-full">{erreur}</Refus>
          <Bouton
            variante="principal"
            taille="lg"
            className="w-full"
            chargement={occupe}
            disabled={!choisie}
            onClick={() => choisie && confirmer(() => onConfirmer(choisie.table))}
          >
            {libelleAction(choisie)}
          </Bouton>
        </>
      }
    >
      <div className="flex flex-col gap-5">
        {[...parZone(tables)].map(([zone, siennes]) => (
          <section key={zone}>
            <h3 className="mb-2 text-petit font-semibold text-encre-2">{zone}</h3>
            <GroupeChoix
              libelle={zone}
              className="grid-cols-2 sm:grid-cols-4"
              options={siennes.map((info) => ({
                id: info.table._id,
                libelle: nomTable(info.table.nom),
                detail: <span className="chiffres">{occupation(donnees, info)}</span>,
              }))}
              valeur={choisieId}
              onChoisir={setChoisieId}
            />
          </section>
        ))}
      </div>
    </Fenetre>
  );
}

/**
 * The label tells beforehand which of two results the tap gives: a free table takes the bill as it
 * is, while a table that has a `commande` gets it as one more bill beside its own.
 */
function libelleAction(choisie: TableSalle | undefined): string {
  if (!choisie) return traduire("Choisissez une table");
  const table = nomTable(choisie.table.nom);
  return choisie.commande
    ? traduire("Ajouter à {table}, à part", { table })
    : traduire("Déplacer vers {table}", { table });
}

/**
 * The order of the tests matters, since a table with several bills has a `commande` too. With 4
 * places and no bill it gives "Libre · 4 pl."; with two bills, "2 additions"; with a single one,
 * the total and the first word of the name of its server.
 */
function occupation(donnees: Collections, { table, commande, additions, total }: TableSalle): string {
  if (!commande) return traduire("Libre · {n} pl.", { n: table.places });
  if (additions.length > 1) return traduirePluriel(additions.length, "{n} addition", "{n} additions");
  return `${formaterMontant(total)} · ${premierMot(nomUtilisateur(donnees, commande.serveurId))}`;
}

/** Moves a bill. `id`: one for each move that somebody sets about, so that a second try doubles nothing. */
export async function confirmerDeplacementTable(
  { _id: commandeId }: Pick<Commande, "_id">,
  libelle: string,
  { _id: cible, nom }: Pick<Table, "_id" | "nom">,
  id: IdDe<"transfert">,
): Promise<void> {
  // One snapshot serves both the number and the table of departure, so the two agree with each
  // other.
  const donnees = donneesLocales.getState();
  // Falls back to 1 when the target table gives no next number. The notice at the end relies on
  // this: 1 stands for a plain move, and more than 1 for a bill set beside others.
  const numero = prochainNumeroTable(donnees, cible) ?? 1;
  const table = nomTable(nom);
  const trajet = `${libelle} → ${table}`;
  // Read before the transfer is written, because the move itself changes the table of the order.
  const depart = tableDeCommande(donnees, commandeId);
  await transfererCommande(
    {
      commandeId,
      deTableId: depart,
      versTableId: cible,
      numero,
      detail: trajet,
      parId: utilisateurCourant()._id,
    },
    id,
  );
  // Comes after the write, so that the notice appears once the local data has been read again. If
  // the transfer is rejected, the error goes to the caller and neither this reading nor the notice
  // takes place.
  await relireDonnees();
  // With `numero` at 2, the notice says that the bill stands apart from those already open; with
  // 1, it gives just the route, such as "A → B".
  if (numero > 1)
    notifier(traduire("Addition déplacée"), {
      detail: traduire("{source} → {table}, à part des additions déjà ouvertes", { source: libelle, table }),
    });
  else notifier(traduire("Table déplacée"), { detail: trajet });
}
