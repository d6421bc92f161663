import { useEffect, useState } from "react";
import { type ConfigMomo, configurationMomo } from "./demandeMomo";

/** What the server can ask of customers' phones: nothing until it has answered. */
export function useConfigMomo(): ConfigMomo {
  const [config, setConfig] = useState<ConfigMomo>({ actif: false });
  useEffect(() => {
    let ouvert = true;
    configurationMomo().then((recue) => {
      if (ouvert) setConfig(recue);
    });
    return () => {
      ouvert = false;
    };
  }, []);
  return config;
}
