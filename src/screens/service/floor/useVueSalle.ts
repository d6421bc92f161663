import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { defilantDe } from "@/ui/blocks/defilement";

export const TOUTES_ZONES = "toutes";

/** How each person left the room: a waiter comes back to it after every order. */
const vues = new Map<string, { zone: string; defilement: number }>();

function vueDe(personneId: string) {
  const vue = vues.get(personneId) ?? { zone: TOUTES_ZONES, defilement: 0 };
  vues.set(personneId, vue);
  return vue;
}

/** The zone that a person looks at, and the place where they had scrolled to. `ecran`: the content of the screen. */
export function useVueSalle(personneId: string) {
  const ecran = useRef<HTMLDivElement>(null);
  const [zone, setZone] = useState(() => vueDe(personneId).zone);
  useLayoutEffect(() => {
    const defilant = ecran.current && defilantDe(ecran.current);
    return () => {
      if (defilant) vueDe(personneId).defilement = defilant.scrollTop;
    };
  }, [personneId]);
  useEffect(() => {
    const defilant = ecran.current && defilantDe(ecran.current);
    if (defilant) defilant.scrollTop = vueDe(personneId).defilement;
  }, [personneId]);
  const changerZone = (choisie: string) => {
    vueDe(personneId).zone = choisie;
    setZone(choisie);
  };
  return { ecran, zone, changerZone };
}
