/*
 * Presents the installable applications and links to the published files. The card shows its text
 * at once, reads the published version when it mounts, and adds the buttons for whichever files
 * that version names. The steps for installing on Windows appear only along with a Windows file.
 */
import { Download, MonitorDown, Smartphone } from "lucide-react";
import { useEffect, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { lienTelechargement, lireVersionPubliee, type VersionPubliee } from "@/devices/hosts/versionPubliee";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";

/** Offers the applications to people who use a browser. */
export function CarteApplications() {
  // Stays undefined until the version has been read, and the card is then complete without its
  // buttons.
  const [publiee, setPubliee] = useState<VersionPubliee>();
  useEffect(() => {
    // The answer may come after the card has left the screen; the cleanup lowers this flag so that
    // a late one is ignored.
    let presente = true;
    void lireVersionPubliee().then((lue) => {
      if (presente) setPubliee(lue);
    });
    return () => {
      presente = false;
    };
  }, []);

  // Returns the handler instead of starting the download: called while rendering with a file name,
  // it acts on the click.
  const telecharger = (fichier: string) => () => location.assign(lienTelechargement(fichier));
  // The empty object stands in until the answer is there. Both file names are then undefined,
  // which hides the buttons and the version beside them.
  const { android, windows, version } = publiee ?? {};
  return (
    <CadreCarte>
      <EnteteCarte
        icone={Download}
        titre={traduire("Applications Android et Windows")}
        sousTitre={traduire("Pour aller plus loin que le navigateur")}
      />
      <div className="flex flex-col gap-4 p-4 text-petit leading-5 text-encre-2">
        <p>
          {traduire(
            "Dans Chrome ou Edge, Mavek POS s'installe comme une application (menu du navigateur, « Installer ») et fonctionne hors ligne.",
          )}{" "}
          {traduire(
            "Les imprimantes réseau (adresse IP), le Bluetooth classique et les imprimantes installées sous Windows, sans fenêtre d’impression, demandent l’application Android ou Windows.",
          )}
        </p>
        {(android || windows) && (
          <div className="flex flex-wrap items-center gap-2">
            {android && (
              <Bouton icone={Smartphone} onClick={telecharger(android)}>
                {traduire("Android (APK)")}
              </Bouton>
            )}
            {windows && (
              <Bouton icone={MonitorDown} onClick={telecharger(windows)}>
                {traduire("Windows 10 et 11")}
              </Bouton>
            )}
            <span className="chiffres px-1 text-xs text-encre-3">
              {traduire("Version {version}", { version: version ?? "" })}
            </span>
          </div>
        )}
        {windows && <InstallationWindows />}
      </div>
    </CadreCarte>
  );
}

/**
 * Declared below the card that uses it, which works because the name is read when the card
 * renders, after the whole module has run.
 */
const InstallationWindows = () => (
  <Encart>
    <p className="font-semibold">{traduire("Installer sur Windows")}</p>
    <ol className="my-1 list-decimal pl-4.5">
      <li>{traduire("Si le navigateur signale un fichier peu téléchargé : « … » puis « Conserver ».")}</li>
      <li>
        {traduire(
          "Ouvrez le fichier. Si Windows affiche « Windows a protégé votre ordinateur » : « Informations complémentaires », puis « Exécuter quand même ».",
        )}
      </li>
    </ol>
    <p>
      {traduire(
        "Cela ne se fait qu’une fois : ensuite, l’application se met à jour d’elle-même. À chaque nouvelle version, Windows demande seulement l’autorisation de l’installer.",
      )}
    </p>
  </Encart>
);
