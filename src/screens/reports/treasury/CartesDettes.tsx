/*
 * Shows two debt cards, one for what clients owe and one for what is owed to suppliers, through a
 * single private layout. Each exported component receives accounts already worked out by its
 * caller, turns them into plain rows and hands these to the layout with its own texts and link.
 * Totals and ages are computed from the full list before the rows are cut, so a short list on
 * screen never lowers the figures above it.
 */
import { HandCoins, Truck } from "lucide-react";
import type { ReactNode } from "react";
import { useDroit } from "@/core/access/session";
import type { Droit } from "@/core/access/tables/groupesDroits";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { comptesClients } from "@/domain/customers/comptesClients";
import {
  type Anciennete,
  type CompteDettes,
  duTotal,
  plusAncienne,
  totalAnciennete,
} from "@/domain/payments/dettes";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Montant } from "@/ui/blocks/Montant";
import { AgeDette, AncienneteDette } from "@/ui/charts/Repartitions";
import type { Icone } from "@/ui/theme/classes";

/**
 * Reduced to what the layout draws, so that the layout need not know whether the row stands for a
 * client or a supplier.
 */
interface Dette {
  /**
   * React key, unique within a card: the client id on one side, the supplier's name on the other.
   */
  cle: string;
  nom: string;
  /**
   * A node rather than a string, because one card passes a fragment and the other passes false
   * when nothing is late, which React draws as nothing.
   */
  precision: ReactNode;
  du: number;
}

interface Proprietes {
  icone: Icone;
  titre: string;
  sousTitre: string;
  anciennete: Anciennete;
  /** The first ones, all of them being in the total. */
  dettes: readonly Dette[];
  /**
   * Replaces the list only; the age breakdown above it stays in place.
   */
  vide: string;
  /** For those who hold the right. */
  lien: { vers: string; libelle: string; droit: Droit };
}

function CarteDettes({ icone, titre, sousTitre, anciennete, dettes, vide, lien }: Proprietes) {
  // Without the right only the link goes: the debts themselves remain visible.
  const voit = useDroit(lien.droit);
  return (
    <CadreCarte className="min-w-0 overflow-hidden">
      <EnteteCarte icone={icone} titre={titre} sousTitre={sousTitre} />
      <div className="p-4">
        <AncienneteDette anciennete={anciennete} />
        {dettes.length === 0 ? (
          <EtatVide icone={icone} titre={vide} />
        ) : (
          <ul className="mt-3 divide-y divide-trait">
            {dettes.map(({ cle, nom, precision, du }) => (
              <li key={cle} className="flex items-center gap-3 py-2.5 text-sm">
                <div className="min-w-0 flex-1">
                  <p className="font-medium wrap-anywhere">{nom}</p>
                  <p className="text-xs text-encre-3">{precision}</p>
                </div>
                <Montant valeur={du} className="font-semibold" />
              </li>
            ))}
          </ul>
        )}
        {voit && (
          <LienBouton to={lien.vers} className="mt-3 w-full">
            {lien.libelle}
          </LienBouton>
        )}
      </div>
    </CadreCarte>
  );
}

/**
 * With 11 debts received, 8 rows are drawn while the total and the ages are still computed from
 * all 11.
 */
const AFFICHEES = 8;

/**
 * Nothing is sorted here, so the order chosen by the caller decides which clients are among the
 * rows shown.
 */
export function ArdoisesClients({ creances }: { creances: readonly CompteDettes[] }) {
  const clients = comptesClients(useListes());
  return (
    <CarteDettes
      icone={HandCoins}
      titre={traduire("Ardoises des clients")}
      sousTitre={traduire("{montant} à recevoir", { montant: formaterMontant(duTotal(creances)) })}
      anciennete={totalAnciennete(creances)}
      dettes={creances.slice(0, AFFICHEES).map(({ fournisseur: clientId, du, anciennete }) => {
        // The account's `fournisseur` field holds a client id here. An id absent from the map
        // falls back to a generic word, and since `actif` is compared strictly with false, such a
        // client is not marked as archived.
        const client = clients.get(clientId)?.client;
        return {
          cle: clientId,
          nom: client?.nom ?? traduire("Client"),
          precision: (
            <>
              <AgeDette tranche={plusAncienne(anciennete)} />
              {/* The list of clients tells their debt apart. */}
              {client?.actif === false && ` · ${traduire("Archivé")}`}
            </>
          ),
          du,
        };
      })}
      vide={traduire("Aucune ardoise en cours")}
      lien={{ vers: "/clients?filtre=doivent", droit: "clients.voir", libelle: traduire("Voir les clients") }}
    />
  );
}

/**
 * Filtering comes before slicing so that settled accounts take no place in the list: if three of
 * the first eight owe nothing, slicing first would leave five rows even with more debts behind
 * them. The name serves as both key and label, so the accounts must hold one entry per supplier
 * name.
 */
export const DettesFournisseurs = ({ comptes }: { comptes: readonly CompteDettes[] }) => (
  <CarteDettes
    icone={Truck}
    titre={traduire("Dettes des fournisseurs")}
    sousTitre={traduire("{montant} à payer", { montant: formaterMontant(duTotal(comptes)) })}
    anciennete={totalAnciennete(comptes)}
    dettes={comptes
      .filter(({ du }) => du > 0)
      .slice(0, AFFICHEES)
      .map(({ fournisseur, du, enRetard }) => ({
        cle: fournisseur,
        nom: fournisseur,
        precision: enRetard > 0 && (
          <span className="text-danger">
            {traduire("en retard : {montant}", { montant: montantDansPhrase(enRetard) })}
          </span>
        ),
        du,
      }))}
    vide={traduire("Rien à payer")}
    lien={{ vers: "/achats", droit: "stock.voir", libelle: traduire("Voir les achats") }}
  />
);
