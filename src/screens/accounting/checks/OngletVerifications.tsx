/*
 * Lays out the checks already computed for the period as a grid of cards. The tab takes the points
 * from the accounts it is given and spreads each into a card, which picks its icon by tone and
 * adds an amount, a list of rows and a link when the point has them. Nothing is computed or
 * filtered here; titles serve as React keys, so they must differ within a period.
 */
import { CircleCheck, Info, TriangleAlert } from "lucide-react";
import { formaterMontant } from "@/core/settings/formats";
import type { PointAVerifier } from "@/domain/accounting/verifications";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Montant } from "@/ui/blocks/Montant";
import { ponctuee } from "@/ui/blocks/ponctuee";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import type { ProprietesOnglet } from "../proprietesOnglet";

/**
 * Indexed directly by a point's tone, so a new tone needs an entry here before a card can show it.
 */
const ICONES = { alerte: TriangleAlert, info: Info, succes: CircleCheck } as const;

/** What the accountant would ask about the period. */
export const OngletVerifications = ({ comptes: { points } }: ProprietesOnglet) => (
  <ul className="grid items-start gap-4 lg:grid-cols-2">
    {points.map((point) => (
      <Point key={point.titre} {...point} />
    ))}
  </ul>
);

/**
 * Amounts are tested against undefined rather than for truth, so that a zero is still shown, on
 * the card as in its rows. An empty list is left out altogether, since its borders would otherwise
 * draw a stray line. Rows are keyed by rank, having no identifier among the fields used here.
 */
const Point = ({ ton, titre, detail, montant, liste, lien }: PointAVerifier) => (
  <li className="carte flex min-w-0 items-start gap-3 p-4">
    <TuileIcone icone={ICONES[ton]} ton={ton} className="size-9" />
    <div className="min-w-0 flex-1">
      <div className="flex flex-wrap items-baseline justify-between gap-x-3">
        <h2 className="text-titre font-semibold">{titre}</h2>
        {montant !== undefined && (
          <span className="chiffres text-titre font-semibold">{formaterMontant(montant)}</span>
        )}
      </div>
      <p className="mt-1 text-petit text-encre-2">{ponctuee(detail)}</p>
      {liste && liste.length > 0 && (
        <ul className="mt-3 divide-y divide-trait border-y border-trait text-petit">
          {liste.map((rangee, rang) => (
            <li key={rang} className="flex items-baseline justify-between gap-3 py-1.5">
              <span className="min-w-0 wrap-anywhere">{rangee.libelle}</span>
              {rangee.montant !== undefined && <Montant valeur={rangee.montant} />}
            </li>
          ))}
        </ul>
      )}
      {lien && (
        <LienBouton to={lien.vers} taille="sm" className="mt-3">
          {lien.libelle}
        </LienBouton>
      )}
    </div>
  </li>
);
