import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { grouper, sommeChamp, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { dateLongue } from "@/core/settings/fuseaux";
import { avancesClients } from "@/domain/orders/compteAddition";
import { partTva } from "@/domain/orders/contenuTicket";
import { tiroirsOuverts } from "@/domain/reports/tresorerie";
import { especesHorsTiroirs } from "@/domain/till/especesHorsTiroirs";
import { soldesDeclares } from "@/domain/till/faitsArgent";
import type { Compte } from "./comptes";
import {
  argentDe,
  type Contexte,
  type Ecriture,
  ecrire,
  type LigneEcriture,
  type Poste,
  soldeEcritures,
} from "./ecriture";

/** What moves them stays on every device, however old. */
const SUIVIS: readonly Compte[] = ["165", "181", "311", "401", "408", "411", "4194", "421", "4286", "471"];

/**
 * VAT and tourist tax collected before a day, as the Z reports tell them. They take VAT on advances too, which the books
 * count with the sale.
 */
function taxesDues({ rapportsZ }: Collections, premier: Jour, avances: number, taux: number): Poste[] {
  const avant = rapportsZ.flatMap(({ jour, tva, ventes, retours }) =>
    tva && jour < premier ? { ...tva, ttc: ventes.ttc - (retours?.montant ?? 0) } : [],
  );
  if (!avant.length) return [];
  return [
    ["4431", partTva(avances, taux).montant - sommeChamp(avant, "montant")],
    ["4478", -sommeDe(avant, ({ ttc, ht, montant }) => ttc - ht - montant)],
  ];
}

/**
 * The books of a device that keeps some weeks begin with one entry for all that is older: an old payment would otherwise
 * stand there without what it paid for. What drawers and unsettled bills held then is what they hold now, less what
 * happened since.
 */
export function* ouvrirLivre(
  ecritures: readonly Ecriture[],
  donnees: Collections,
  { premier, tresorerie, taux, debutDe }: Contexte,
): Generator<Ecriture> {
  if (!premier) return yield* ecritures;
  const depuis = ecritures.filter(({ date }) => date >= premier);
  const suivis = new Set<Compte>(SUIVIS);
  for (const cle of ["banque", "momo"] as const)
    if ((soldesDeclares(tresorerie, cle)[0]?.le ?? premier) < premier) suivis.add(argentDe(cle)[0]);
  const avant = ecritures
    .filter(({ date }) => date < premier)
    .flatMap(({ lignes }) => lignes.filter(({ compte }) => suivis.has(compte)));
  const parTiers = grouper(avant, ({ compte, tiers = "" }) => `${compte} ${tiers}`);
  const avances = avancesClients(donnees) + soldeEcritures(depuis, "4191");
  const especes = tiroirsOuverts(donnees).especes + especesHorsTiroirs(donnees).solde;
  yield* ecrire(
    {
      id: `AN-${premier}`,
      date: premier,
      le: debutDe(premier),
      journal: "AN",
      libelle: traduire("Situation au {date}", { date: dateLongue(premier) }),
    },
    [
      ...Array.from(parTiers.values(), (lignes): Poste => {
        const [{ compte, tiers }] = lignes as [LigneEcriture];
        return [compte, sommeDe(lignes, ({ debit, credit }) => debit - credit), tiers];
      }),
      ["571", especes - soldeEcritures(depuis, "571")],
      ["4191", -avances],
      ...taxesDues(donnees, premier, avances, taux),
    ],
    ["104"],
  );
  yield* depuis;
}
