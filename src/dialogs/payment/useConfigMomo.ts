import { useEffect, useState } from "react";
import { type ConfigMomo, configurationMomo } from "./demandeMomo";

/** What the server can ask of customers' phones: nothing until it has answered. */
export function useConfigMomo(): ConfigMomo {
  const [config, setConfig] = useState<ConfigMomo>({ actif: false });
  useEffect(() => {
    let ouvert = true;
    // The dialog shows first.
    const minuterie = setTimeout(async () => {
      const recue = await configurationMomo();
      if (ouvert) setConfig(recue);
    });
    return () => {
      ouvert = false;
      clearTimeout(minuterie);
    };
  }, []);
  return config;
}
