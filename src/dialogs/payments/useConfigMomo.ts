import { useEffect, useState } from "react";
import { apresAffichage } from "@/ui/blocks/apresAffichage";
import { type ConfigMomo, configurationMomo } from "./demandeMomo";

/** What the server can ask of customers' phones: nothing until it has answered. */
export function useConfigMomo(): ConfigMomo {
  const [config, setConfig] = useState<ConfigMomo>({ actif: false });
  useEffect(() => {
    let ouvert = true;
    void apresAffichage().then(async () => {
      const recue = ouvert && (await configurationMomo());
      if (ouvert && recue) setConfig(recue);
    });
    return () => {
      ouvert = false;
    };
  }, []);
  return config;
}
