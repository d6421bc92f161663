/*
 * Reports on a day or a month: occupancy, lodging income, average prices and the count of
 * movements. Everything is worked out at each render from the stays and one chosen period, which
 * the tabs and the date picker change. The same figures feed the screen and the WhatsApp message,
 * so the two agree. A notice appears when the device may no longer hold the whole month.
 */
import { useState } from "react";
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { dateLongueCloture, nomMois } from "@/core/settings/fuseaux";
import { moisDe, moisEntier } from "@/core/settings/jours";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { lienWhatsApp } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { chambresActives } from "@/domain/bookings/chambresDuJour";
import { chiffresOccupation, taxeFacturee, texteRapportChambres } from "@/domain/bookings/occupation";
import { AvisHistorique } from "@/ui/blocks/AvisHistorique";
import { BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { CadreCarte, LigneInfo } from "@/ui/blocks/CadreCarte";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { FinDeLigne } from "@/ui/blocks/LigneOnglets";
import { Onglets } from "@/ui/blocks/Onglets";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import type { ProprietesOnglet } from "./proprietesOnglet";
import { moisComplet } from "./RegistreVoyageurs";
import { useSejours } from "./useSejours";

/** How full the house was on a day or in a month, and what the rooms brought. */
export function RapportHebergement(_: ProprietesOnglet) {
  const { donnees, tous, aujourdhui, maintenant, fuseau } = useSejours();
  const { nom: etablissement, whatsapp } = useReglagesCourants();
  const [pas, setPas] = useState<"jour" | "mois">("jour");
  // The one date kept for both modes. The month is derived from it, and choosing a month stores
  // its first day: after picking 2024-03 in month mode, going back to days shows 2024-03-01.
  const [jour, setJour] = useState(aujourdhui);
  const mois = moisDe(jour);
  // Both ends belong to the period, so a single day has the same du and au. The month takes the
  // same shape, which lets the calculations below ignore the mode.
  const periode = pas === "jour" ? { du: jour, au: jour } : moisEntier(mois);
  // The rooms that could be let, passed on as the capacity: 10 active rooms with 1 out of service
  // give 9. The marks are those of today, whichever period is looked at.
  const louables = chambresActives(donnees.ressources).filter(({ horsService }) => !horsService).length;
  const chiffres = chiffresOccupation(tous, louables, periode, { fuseau, maintenant });
  // Worked out apart from the other figures, since it needs the billing data and not only the
  // stays. Its label says that it goes by departures.
  const taxe = taxeFacturee(donnees, tous, periode, fuseau);
  // The period is written out in words according to the mode. The button is left out when no link
  // comes back.
  const lien = lienWhatsApp(
    whatsapp,
    texteRapportChambres({
      etablissement,
      periode: pas === "jour" ? dateLongueCloture(jour) : nomMois(mois),
      chiffres,
      taxe,
      formater: formaterMontant,
    }),
  );
  // Pairs of label and value for the lower card. The label also serves as React key, so two rows
  // must not share one. The takings of the passages join their count only above zero: with none
  // the row reads just 0. as const keeps each pair a tuple, without which the label would not be
  // known to be a string.
  const lignes = [
    [traduire("Arrivées"), chiffres.arrivees],
    [traduire("Départs"), chiffres.departs],
    [
      traduire("Passages"),
      joindre(String(chiffres.passages), chiffres.passages > 0 && formaterMontant(chiffres.recettePassages)),
    ],
    [traduire("Non présentés"), chiffres.absents],
    [traduire("Annulations¦réservations"), chiffres.annulations],
    [traduire("Taxe de séjour facturée (départs)"), formaterMontant(taxe)],
  ] as const;
  return (
    <>
      <FinDeLigne>
        <Onglets
          libelle={traduire("Période")}
          valeur={pas}
          onChange={setPas}
          options={[
            { id: "jour", libelle: traduire("Jour") },
            { id: "mois", libelle: traduire("Mois") },
          ]}
        />
        {pas === "jour" ? (
          <ChoixDate pas="jour" valeur={jour} actuelle={aujourdhui} onChange={setJour} />
        ) : (
          <ChoixDate pas="mois" valeur={mois} onChange={(choisi) => setJour(`${choisi}-01`)} />
        )}
        {lien && (
          <BoutonWhatsApp taille="md" href={lien}>
            {traduire("Envoyer sur WhatsApp")}
          </BoutonWhatsApp>
        )}
      </FinDeLigne>
      {!moisComplet(mois, aujourdhui) && <AvisHistorique />}
      <BandeauChiffres libelle={traduire("Occupation¦chambres")}>
        <Indicateur
          accent
          libelle={traduire("Occupation¦chambres")}
          valeur={`${texteDecimal(chiffres.occupation)} %`}
          detail={traduire("{vendues} nuits sur {total}", {
            vendues: chiffres.nuitsVendues,
            total: chiffres.chambresNuits,
          })}
        />
        <Indicateur
          libelle={traduire("Hébergement")}
          valeur={formaterMontant(chiffres.hebergement)}
          detail={traduire("nuits de la période")}
        />
        <Indicateur
          libelle={traduire("Prix moyen")}
          valeur={formaterMontant(chiffres.prixMoyen)}
          detail={traduire("par nuit vendue")}
        />
        <Indicateur
          libelle={traduire("Par chambre disponible")}
          valeur={formaterMontant(chiffres.revpar)}
          detail={traduire("revenu par chambre et par nuit")}
        />
      </BandeauChiffres>
      <CadreCarte className="max-w-xl px-4 py-2">
        <dl className="divide-y divide-trait">
          {lignes.map(([libelle, valeur]) => (
            <LigneInfo key={libelle} libelle={libelle} valeur={valeur} />
          ))}
        </dl>
      </CadreCarte>
    </>
  );
}
