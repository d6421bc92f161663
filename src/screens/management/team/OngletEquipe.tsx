/*
 * Lists the staff accounts and opens the windows that add or change them. A single state says
 * which window is open: a word for the two ways of adding somebody, or the member to edit. The
 * columns receive the setter of that state, and the windows get one function that clears it. The
 * list itself comes from `useListes`, so this component passes no result back from a window to the
 * table.
 */
import { Building2, IdCard, UserPlus, Users } from "lucide-react";
import { useMemo, useState } from "react";
import { aDroit } from "@/core/access/droits";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { estRelieServeur } from "@/core/device/poste";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Tableau } from "@/ui/table/Tableau";
import type { ProprietesRubrique } from "../rubriquesGestion";
import { colonnesEquipe } from "./colonnesEquipe";
import { FenetreMembreExterne } from "./FenetreMembreExterne";
import { FenetreNouveauMembre, FenetreSaisieMembre } from "./FenetreSaisieMembre";
import { usePouvoirs } from "./useEquipe";

/**
 * Defined outside the component so that `Tableau` gets the same function on each render.
 */
const cleMembre = ({ _id }: Utilisateur) => _id;

/** Accounts of the staff: who opens a session, as what, and at which stations. */
export function OngletEquipe({ demarrer }: Pick<ProprietesRubrique, "demarrer">) {
  const { utilisateurs } = useListes();
  const { auteur } = usePouvoirs();
  // Holding one value means that two windows can't be open together. `demarrer` gives only the
  // starting value: a later change of it opens nothing, and closing the window is not undone by
  // the next render.
  const [ouvert, setOuvert] = useState<"nouveau" | "externe" | Utilisateur | undefined>(
    demarrer === "ajouter" ? "nouveau" : undefined,
  );
  // The empty dependency list is sound because React keeps the same `setOuvert` for the life of
  // the component. The columns are built once, and their array stays the same between renders.
  const colonnes = useMemo(() => colonnesEquipe(setOuvert), []);
  const fermer = () => setOuvert(undefined);
  // Only for the count above the table, which itself lists inactive accounts too: with 8 accounts
  // of which 6 are active, the line gives 8 members and 6 active. The button for somebody from
  // another establishment needs both an owner and a device linked to the server, as that list is
  // asked of the server.
  const actifs = utilisateurs.filter(({ actif }) => actif).length;
  return (
    <div className="flex flex-col gap-3">
      <div className="flex flex-wrap items-center gap-2">
        <p className="mr-auto text-petit text-encre-2">
          {joindre(
            traduirePluriel(utilisateurs.length, "{n} membre", "{n} membres"),
            traduirePluriel(actifs, "{n} actif", "{n} actifs"),
          )}
        </p>
        {auteur?.role === "proprietaire" && estRelieServeur() && (
          <Bouton
            icone={Building2}
            onClick={() => setOuvert("externe")}
            className="max-sm:order-last max-sm:grow"
          >
            {traduire("Membre d'un autre établissement")}
          </Bouton>
        )}
        <Bouton
          variante="principal"
          icone={UserPlus}
          onClick={() => setOuvert("nouveau")}
          className="max-sm:grow"
        >
          {traduire("Ajouter un membre")}
        </Bouton>
      </div>
      <CadreCarte className="overflow-clip">
        <Tableau
          libelle={traduire("Équipe")}
          colonnes={colonnes}
          lignes={utilisateurs}
          cle={cleMembre}
          vide={<EtatVide icone={Users} titre={traduire("Aucun membre")} />}
        />
      </CadreCarte>
      {aDroit(auteur?.role, "personnel.gerer") && (
        <Encart>
          <div className="flex flex-wrap items-center justify-between gap-3">
            <span className="min-w-0 flex-[1_1_18rem]">
              {traduire(
                "Les comptes de caisse se gèrent ici. Contrats, présences, planning, congés et paie : rubrique Personnel.",
              )}
            </span>
            <LienBouton to="/personnel?onglet=effectif" icone={IdCard} taille="sm">
              {traduire("Ouvrir le personnel")}
            </LienBouton>
          </div>
        </Encart>
      )}
      {ouvert === "nouveau" && <FenetreNouveauMembre onFermer={fermer} />}
      {ouvert === "externe" && <FenetreMembreExterne onFermer={fermer} />}
      {typeof ouvert === "object" && <FenetreSaisieMembre membre={ouvert} onFermer={fermer} />}
    </div>
  );
}
