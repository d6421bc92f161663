import { traduire } from "@/core/i18n/traduire";
import { type OngletEcran, ongletsVisibles } from "@/ui/blocks/ongletsEcran";

const ONGLETS: readonly OngletEcran<object, object>[] = [
  {
    id: "journees",
    libelle: traduire("Clôture des journées"),
    charger: () => import("./closing/OngletCloturesJournees").then((m) => m.OngletCloturesJournees),
  },
];

export const ongletsComptabilite = () => ongletsVisibles(ONGLETS, {});
