import { CloudDownload } from "lucide-react";
import type { ReactNode } from "react";
import { usePasseComplet } from "@/core/data/passeConnu";
import { traduire } from "@/core/i18n/traduire";
import { EtatVide } from "./EtatVide";

/** Around what rests on the whole past, for as long as some of it is still on its way. */
export const AttentePasse = ({ children }: { children?: ReactNode }) =>
  usePasseComplet() ? (
    children
  ) : (
    <EtatVide
      icone={CloudDownload}
      titre={traduire("L’historique arrive encore")}
      description={traduire(
        "Ces chiffres se calculent sur tout l’historique, que cet appareil reçoit encore. Ils s’affichent dès qu’il est complet.",
      )}
    />
  );
