/*
 * Shows the shared interface blocks side by side, in the states where their layout is most likely
 * to give way. Nothing here comes from the store: texts and amounts are written in place, and most
 * buttons have no action. The lists of variants and tones are taken from the theme's own tables,
 * so the gallery follows them. Three pieces of local state keep the tabs, the row of chips and the
 * page numbers usable; the rest depends on no state of this component.
 */
import { ArrowLeft, Bell, Plus, Printer, Receipt, ShoppingCart, Trash, Users } from "lucide-react";
import { useState } from "react";
import { AvatarRole, AvatarTeinte } from "@/ui/blocks/Avatars";
import { Bouton, BoutonIcone, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { CadreCarte, LigneInfo, PointPulse } from "@/ui/blocks/CadreCarte";
import { Defileur } from "@/ui/blocks/Defileur";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte, EntetePage } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur, IndicateurEvolution } from "@/ui/blocks/Indicateur";
import { LogoMarque } from "@/ui/blocks/LogoMarque";
import { Montant } from "@/ui/blocks/Montant";
import { Onglets, Pagination } from "@/ui/blocks/Onglets";
import { BadgePoints, Pastille } from "@/ui/blocks/Pastille";
import { GrandTotal, RangeeMontant, TotalSaisi } from "@/ui/blocks/Totaux";
import { Puce } from "@/ui/forms/Puce";
import {
  TAILLES_AVATAR,
  TONS_PASTILLE,
  type Ton,
  VARIANTES_BOUTON,
  type VarianteBouton,
} from "@/ui/theme/classes";
import { NomStation } from "@/ui/theme/NomStation";
import { Groupe } from "./Groupe";

/**
 * Read from the theme, so a variant added there gets its row here without a change. Object.keys is
 * typed as plain strings, hence the cast. Each row shows a variant as a button in three sizes,
 * then disabled, then busy, then as an icon button in the same three sizes: eight in total.
 */
const VARIANTES = Object.keys(VARIANTES_BOUTON) as VarianteBouton[];
/**
 * Used three times: badges with a dot, badges with an icon, and notices. The two runs of badges
 * sit in the same group and reuse the same keys, which is allowed because React compares keys
 * within one array only.
 */
const TONS = Object.keys(TONS_PASTILLE) as Ton[];
/**
 * Written by hand, unlike the two lists above, so a new size has to be added here. "as const"
 * keeps the literal types that the size props are given.
 */
const TAILLES = ["sm", "md", "lg"] as const;
/**
 * All of them are drawn with the same person's name, so that the role is the only thing that
 * differs from one avatar to the next.
 */
const ROLES = ["proprietaire", "gerant", "caissier", "serveur", "comptable", "barman", "cuisinier"];
/**
 * The name serves as key, as label and as the value of the selection, so two entries can't share
 * one. Nine names have to fit a row limited to the max-w-md width, which gives the scroller
 * something to do.
 */
const FAMILLES = [
  "Tout",
  "Bières",
  "Vins",
  "Sodas",
  "Jus",
  "Eaux",
  "Grillades",
  "Poissons",
  "Accompagnements",
];

/**
 * Takes no props and needs no data prepared beforehand. Groups that pass an empty className or one
 * of their own choose their layout; the others leave it to Groupe.
 */
export function Blocs() {
  // Holds the id of the chosen tab, so its first value must be one of the ids given in the
  // options. Those options mix a large count, a count of 0, no count at all and an icon, to
  // compare the tabs in each case.
  const [onglet, setOnglet] = useState("tout");
  // Must start as one of FAMILLES, or no chip would be marked as chosen. The same value goes to
  // the scroller as its active entry, so a click updates both together.
  const [famille, setFamille] = useState("Tout");
  // Starts on page 2 of 3, the only one with a neighbour on both sides, so both directions can be
  // tried from the start.
  const [page, setPage] = useState(2);
  // The figures are samples and need not add up: the grand total repeats the subtotal, although
  // 400 is shown as deducted. The amount of 999,999,999,999 comes first because the first column
  // is fixed at 12rem from the sm width up, which tests a long number in a narrow card; 8,050 gets
  // the wide one. Both are also shown with a sign, as a gain and as a loss. The trends cover a
  // rise, a rise marked "inverse", a fall of 4, and null where there is nothing to compare with.
  // Points are shown for 1, 240 and 0.
  return (
    <>
      <Groupe titre="En-tête de page" className="">
        <EntetePage
          avant={<BoutonIcone icone={ArrowLeft} libelle="Retour" />}
          titre="Plan de salle"
          sousTitre="Touchez une table pour prendre ou consulter la commande."
          actions={
            <>
              <Bouton icone={ShoppingCart}>Au comptoir</Bouton>
              <Bouton variante="principal" icone={Plus}>
                À emporter
              </Bouton>
            </>
          }
        />
      </Groupe>

      <Groupe titre="Boutons" className="flex flex-col gap-3">
        {VARIANTES.map((variante) => (
          <div key={variante} className="flex flex-wrap items-center gap-3">
            {TAILLES.map((taille) => (
              <Bouton key={taille} variante={variante} taille={taille} icone={Receipt}>
                {variante}
              </Bouton>
            ))}
            <Bouton variante={variante} disabled>
              désactivé
            </Bouton>
            <Bouton variante={variante} chargement>
              en cours
            </Bouton>
            {TAILLES.map((taille) => (
              <BoutonIcone key={taille} variante={variante} taille={taille} icone={Trash} libelle="Retirer" />
            ))}
          </div>
        ))}
        <div className="flex flex-wrap items-center gap-3">
          <Bouton variante="principal" taille="lg" icone={Receipt} manque="Choisissez une table.">
            Installer
          </Bouton>
        </div>
        <div className="flex flex-wrap items-center gap-3">
          <BoutonWhatsApp href="#" libelle="Envoyer le ticket" />
          <BoutonWhatsApp href="#" taille="md">
            Prévenir sur WhatsApp
          </BoutonWhatsApp>
        </div>
      </Groupe>

      <Groupe titre="Pastilles">
        {TONS.map((ton) => (
          <Pastille key={ton} ton={ton} point>
            {ton}
          </Pastille>
        ))}
        {TONS.map((ton) => (
          <Pastille key={ton} ton={ton} icone={Bell}>
            12:30
          </Pastille>
        ))}
        <BadgePoints points={1} />
        <BadgePoints points={240} />
        <BadgePoints points={0} />
        <PointPulse />
        <PointPulse className="bg-danger" />
        <NomStation id="bar" />
        <NomStation id="cuisine" />
        <NomStation id="patisserie" icone={false} />
      </Groupe>

      <Groupe titre="Indicateurs" className="flex flex-col gap-3">
        <BandeauChiffres libelle="Chiffres de la salle">
          <Indicateur libelle="Tables occupées" valeur="4 / 8" detail="4 tables libres" icone={Users} />
          <Indicateur
            libelle="Additions en cours"
            valeur="138 750 F"
            detail="Total des tables ouvertes"
            icone={Receipt}
            accent
          />
          <Indicateur libelle="Chiffre du mois" valeur="12 345 678 F" icone={Receipt} />
          <Indicateur
            libelle="Stock au coût moyen pondéré"
            valeur="999 999 999 999 F"
            detail="248 articles"
          />
        </BandeauChiffres>
        <BandeauChiffres libelle="Chiffres du mois">
          <IndicateurEvolution
            libelle="Ventes"
            valeur="820 500 F"
            evolution={12}
            comparaison="Par rapport à : hier"
            detail="42 tickets"
          />
          <IndicateurEvolution
            libelle="Achats"
            valeur="310 000 F"
            evolution={8}
            inverse
            detail="3 réceptions"
          />
          <IndicateurEvolution libelle="Panier moyen" valeur="19 535 F" evolution={-4} />
          <IndicateurEvolution libelle="Marge" valeur="38 %" evolution={null} detail="Sans comparaison" />
        </BandeauChiffres>
      </Groupe>

      <Groupe titre="Montants" className="grid items-start gap-3 sm:grid-cols-[12rem_1fr]">
        {[999_999_999_999, 8050].map((montant) => (
          <CadreCarte key={montant} className="p-4">
            <dl>
              <RangeeMontant libelle="Sous-total" montant={montant} />
              <RangeeMontant libelle="Promotions et prix de gros" montant={400} deduit />
              <GrandTotal libelle="Total" montant={montant} />
            </dl>
            <TotalSaisi libelle="Compté" montant={montant} />
            <p className="flex flex-wrap gap-x-3">
              <Montant valeur={montant} />
              <Montant valeur={montant} signe className="text-succes" />
              <Montant valeur={-montant} signe className="text-danger" />
            </p>
          </CadreCarte>
        ))}
      </Groupe>

      <Groupe titre="Onglets, défileur et pages" className="flex flex-col items-start gap-4">
        <Onglets
          libelle="Zones"
          valeur={onglet}
          onChange={setOnglet}
          options={[
            { id: "tout", libelle: "Tout", compte: 248 },
            { id: "vendus", libelle: "Les plus vendus", compte: 12, icone: ShoppingCart },
            { id: "epicerie", libelle: "Épicerie", compte: 0 },
            { id: "boissons", libelle: "Boissons" },
            { id: "hygiene", libelle: "Hygiène et entretien", compte: 41 },
          ]}
        />
        <Defileur actif={famille} className="w-full max-w-md">
          {FAMILLES.map((nom) => (
            <Puce key={nom} choisie={nom === famille} onClick={() => setFamille(nom)}>
              {nom}
            </Puce>
          ))}
        </Defileur>
        <Pagination page={page} pages={3} onChange={setPage} />
      </Groupe>

      <Groupe titre="Encarts" className="grid gap-3 sm:grid-cols-2">
        {TONS.map((ton) => (
          <Encart key={ton} ton={ton}>
            Cet appareil garde 30 jours d’historique : les jours plus anciens peuvent être incomplets.
          </Encart>
        ))}
      </Groupe>

      <Groupe titre="Cartes" className="grid gap-3 sm:grid-cols-2">
        <CadreCarte>
          <EnteteCarte
            icone={Printer}
            titre="Imprimantes de ce poste"
            sousTitre="2 imprimantes"
            actions={
              <Bouton taille="sm" icone={Plus}>
                Ajouter
              </Bouton>
            }
          />
          <dl className="px-4 py-2">
            <LigneInfo libelle="Caisse" valeur="Imprimante USB 80 mm" />
            <LigneInfo libelle="Cuisine" valeur="192.168.1.40" />
          </dl>
        </CadreCarte>
        <CadreCarte>
          <EtatVide
            icone={Receipt}
            titre="Aucun encaissement ce jour"
            description="Choisissez une autre journée avec les flèches."
            action={<Bouton taille="sm">Aujourd’hui</Bouton>}
          />
        </CadreCarte>
      </Groupe>

      <Groupe titre="Personnes et marque">
        {ROLES.map((role) => (
          <AvatarRole key={role} nom="Awa Ndiaye" role={role} />
        ))}
        {(Object.keys(TAILLES_AVATAR) as (keyof typeof TAILLES_AVATAR)[]).map((taille) => (
          <AvatarTeinte key={taille} nom={`Éric Fotso ${taille}`} taille={taille} />
        ))}
        <LogoMarque />
        <LogoMarque taille="lg" />
        <LogoMarque avecNom={false} />
      </Groupe>
    </>
  );
}
