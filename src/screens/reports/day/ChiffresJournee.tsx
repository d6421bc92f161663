/*
 * Presents the summary of one day: a large card for the revenue, then a band of four indicators.
 * The figures arrive ready in resume; what is done here is formatting, adding up quantities and
 * taking the VAT share out of the revenue. ChiffresJournee hands the same two props on to
 * ChiffreAffaires, which splits the revenue by means of payment and adds sentences on tabs,
 * advances and open bills only when there is something to tell.
 */
import { Receipt, ShoppingBasket, Tag, Undo2 } from "lucide-react";
import { sommeChamp } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import {
  formaterEntier,
  formaterMontant,
  formaterPourcentage,
  montantDansPhrase,
} from "@/core/settings/formats";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { arrondiQuantite } from "@/core/settings/nombres";
import { tauxTva, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { partTva } from "@/domain/orders/contenuTicket";
import type { ResumeJournee } from "@/domain/reports/resumeJournee";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { GrandChiffre } from "@/ui/blocks/Montant";
import { couleurSerie, couleursModes } from "@/ui/charts/echelleAxe";
import { BarreRepartition } from "@/ui/charts/Repartitions";

interface Proprietes {
  resume: ResumeJournee;
  /** Bills that wait for their payment; undefined for a day that is over. */
  ouvertes: { nombre: number; montant: number } | undefined;
}

/**
 * Packages are part of the discounts, not added to them: 5 000 of remises with 2 000 of forfaits
 * reads "5 000 de remises, dont 2 000 de forfaits". Zero discounts give a fixed sentence, and zero
 * packages leave out the second half.
 */
const texteRemises = ({ remises, forfaits }: ResumeJournee): string => {
  if (!remises) return traduire("Aucune remise");
  const montant = formaterMontant(remises);
  return forfaits
    ? traduire("{montant} de remises, dont {forfaits} de forfaits", {
        montant,
        forfaits: formaterMontant(forfaits),
      })
    : traduire("{montant} de remises", { montant });
};

export function ChiffresJournee({ resume, ouvertes }: Proprietes) {
  // additions is a number of sales, not money, while produits and operationsSensibles are lists.
  // Quantities are summed first and rounded once, because rounding each product could pile up
  // small errors. The fourth indicator counts operations, but its detail gives the amount of
  // discounts.
  const { additions, panierMoyen, produits, operationsSensibles } = resume;
  return (
    <>
      <ChiffreAffaires resume={resume} ouvertes={ouvertes} />
      <BandeauChiffres libelle={traduire("Chiffres de la journée")}>
        <Indicateur
          libelle={traduire("Ventes réglées")}
          valeur={formaterEntier(additions)}
          detail={traduire("Avec au moins un paiement")}
          icone={Receipt}
        />
        <Indicateur
          libelle={traduire("Panier moyen")}
          valeur={formaterMontant(panierMoyen)}
          detail={traduire("Par vente réglée")}
          icone={ShoppingBasket}
        />
        <Indicateur
          libelle={traduire("Articles vendus")}
          valeur={formaterEntier(arrondiQuantite(sommeChamp(produits, "qte")))}
          detail={traduirePluriel(produits.length, "{n} référence", "{n} références")}
          icone={Tag}
        />
        <Indicateur
          libelle={traduire("Annulations et remises")}
          valeur={formaterEntier(operationsSensibles.length)}
          detail={texteRemises(resume)}
          icone={Undo2}
        />
      </BandeauChiffres>
    </>
  );
}

/**
 * Kept apart from modes because prepaid money has its own total in the summary. Its segment joins
 * the bar only when that total is above zero.
 */
const PREPAYE = {
  cle: "prepaye",
  libelle: traduire("Carte prépayée ou acompte"),
  couleur: couleurSerie(7),
};

/**
 * The title changes as soon as a tab was granted that day, since the figure then includes money
 * not yet received. The block of sentences hides itself when none of them applies. Open bills are
 * tested with !! so that a count of 0, like undefined, shows nothing; a bare 0 would be printed by
 * React.
 */
function ChiffreAffaires({ resume, ouvertes }: Proprietes) {
  const reglages = useReglagesCourants();
  // avances gets a sentence of its own but no segment in the bar. A mode without a colour in
  // couleursModes takes the fallback couleurSerie(-1).
  const { paiements, additions, chiffreAffaires, taxeSejour, modes, prepaye, ardoises, avances } = resume;
  // The rate held by the summary wins over the current setting, even when it is 0, as ?? replaces
  // only null and undefined. So a day at 0 shows no VAT, whatever the rate is now. taxeSejour goes
  // to partTva along with the revenue.
  const taux = resume.tauxTva ?? tauxTva(reglages);
  return (
    <CadreCarte className="p-4 sm:p-5">
      <h2 className="text-petit text-encre-2">
        {ardoises.accordees > 0
          ? traduire("Chiffre d'affaires, ardoises comprises")
          : traduire("Chiffre d'affaires encaissé")}
      </h2>
      <GrandChiffre valeur={formaterMontant(chiffreAffaires)} taille="4xl" className="mt-1" />
      <p className="mt-1 mb-4 text-petit text-encre-3">
        {joindre(
          `${traduirePluriel(paiements.length, "{n} paiement", "{n} paiements")} ${traduirePluriel(additions, "sur {n} vente", "sur {n} ventes")}`,
          taux > 0 &&
            chiffreAffaires > 0 &&
            `${traduire("dont TVA {taux} :", { taux: formaterPourcentage(taux) })} ${montantDansPhrase(partTva(chiffreAffaires, taux, taxeSejour).montant)}`,
        )}
      </p>
      <BarreRepartition
        segments={[
          ...modes.map(({ mode, montant }) => ({
            cle: mode,
            libelle: LIBELLES_MODES[mode],
            valeur: montant,
            couleur: couleursModes[mode] ?? couleurSerie(-1),
          })),
          ...(prepaye > 0 ? [{ ...PREPAYE, valeur: prepaye }] : []),
        ]}
        format={formaterMontant}
      />
      <div className="mt-3 flex flex-col gap-1.5 text-petit text-encre-2 empty:hidden">
        {(ardoises.accordees > 0 || ardoises.reglees > 0) && (
          <p>
            {traduire("Ardoises :")} <strong>{montantDansPhrase(ardoises.accordees)}</strong>{" "}
            {traduire("accordées ce jour,")} <strong>{montantDansPhrase(ardoises.reglees)}</strong>{" "}
            {traduire("réglées par les clients.")}
          </p>
        )}
        {avances > 0 && (
          <p>
            {traduire("Cartes chargées et acomptes reçus : {montant}.", {
              montant: montantDansPhrase(avances),
            })}
          </p>
        )}
        {!!ouvertes?.nombre && (
          <p>
            {traduirePluriel(
              ouvertes.nombre,
              "{n} vente encore ouverte : {montant} à encaisser.",
              "{n} ventes encore ouvertes : {montant} à encaisser.",
              { montant: montantDansPhrase(ouvertes.montant) },
            )}
          </p>
        )}
      </div>
    </CadreCarte>
  );
}
