import { ClipboardList, FilePlus } from "lucide-react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import { useListes } from "@/core/data/useListes";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { bonsRanges } from "@/domain/purchasing/suiviFournisseurs";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import type { ProprietesOnglet } from "../onglets";
import { TableauBons } from "./TableauBons";

export function OngletCommandes({ aujourdhui, ouvrir }: ProprietesOnglet) {
  const commande = useStore(sessionUtilisateur, (session) =>
    aDroit(session.utilisateur?.role, "stock.commande"),
  );
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <TableauBons
        bons={bonsRanges(useListes(), aujourdhui)}
        onOuvrir={(bonId) => ouvrir({ genre: "bon", bonId })}
        vide={
          <EtatVide
            icone={ClipboardList}
            titre={traduire("Aucun bon de commande")}
            description={traduire(
              "Un bon s’envoie au fournisseur en un geste, et se réceptionne ligne à ligne.",
            )}
            action={
              commande && (
                <Bouton icone={FilePlus} onClick={() => ouvrir({ genre: "saisieBon" })}>
                  {traduire("Nouveau bon de commande")}
                </Bouton>
              )
            }
          />
        }
      />
    </CadreCarte>
  );
}
