/*
 * Keeps in state only what the cashier typed and works out the rest at each render: accounts to
 * fill in, their values and what still blocks the opening. Accounts already followed elsewhere are
 * listed with their cashier and not asked for. useOuvertureCaisse stops on manque, writes soldes,
 * then clears the typed values.
 */
import { useState } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { deviseEtablissement, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { comptesSuivisEnSolde } from "@/domain/payments/canaux";
import { montantMaxSolde } from "@/domain/till/comptageTiroir";
import { comptesSuivisAilleurs, derniersSoldes } from "@/domain/till/soldesOuverture";

/** Balances that the opening of a till asks for, prefilled with those of the latest closing. */
export function useSoldesOuverture() {
  const { tresorerie, pays } = useReglagesCourants();
  const derniers = useStore(donneesLocales, (donnees) => derniersSoldes(donnees.fermetures));
  const tenus = useStore(donneesLocales, comptesSuivisAilleurs);
  const utilisateurs = useStore(donneesLocales, (donnees) => donnees.utilisateurs);
  // A key with undefined is a field that was emptied; a missing key is one never touched.
  const [saisies, setSaisies] = useState<Readonly<Record<string, number | undefined>>>({});

  const comptes = comptesSuivisEnSolde(moyensPaiement(tresorerie), pays);
  const ailleurs = comptes
    .filter(({ cle }) => tenus.has(cle))
    .map((compte) => ({
      ...compte,
      caissier: utilisateurs.find(({ _id }) => _id === tenus.get(compte.cle))?.nom ?? "",
    }));
  const aSaisir = comptes.filter(({ cle }) => !tenus.has(cle));
  // Tested with "in", not ??, so that an emptied field stays empty. With 12000 at the latest
  // closing, an untouched field gives 12000 and an emptied one undefined.
  const valeurs = Object.fromEntries(
    aSaisir.map(({ cle }) => [cle, cle in saisies ? saisies[cle] : derniers.get(cle)?.montant]),
  );
  // Drops only undefined: a typed 0 is a valid balance.
  const remplies = Object.entries(valeurs).flatMap(([cle, valeur]) =>
    valeur === undefined ? [] : [[cle, valeur] as const],
  );
  const trop = remplies.some(([, valeur]) => valeur > montantMaxSolde(deviseEtablissement()));
  // False when nothing is missing. One balance filled out of two blocks the opening; with no
  // account to fill in, 0 < 0 lets it through.
  const manque = trop
    ? traduire("Un solde est trop grand.")
    : remplies.length < aSaisir.length &&
      traduire("Indiquez chaque solde d’ouverture (0 si le compte est vide).");
  return {
    comptes,
    derniers,
    ailleurs,
    aSaisir,
    valeurs,
    /** What keeps the till from opening. */
    manque,
    soldes: Object.fromEntries(remplies),
    changer: (cle: string, valeur: number | undefined) =>
      setSaisies((avant) => ({ ...avant, [cle]: valeur })),
    reinitialiser: () => setSaisies({}),
  };
}

export type SoldesOuverture = ReturnType<typeof useSoldesOuverture>;
