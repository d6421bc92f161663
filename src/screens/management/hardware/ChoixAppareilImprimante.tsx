/*
 * Lets the user say which device a printer record points at. Network printers get a typed address;
 * in the native host a search fills a list to pick from, and in the browser the other connection
 * types open the browser's chooser. Whichever way is used, the result leaves through onChange as
 * an address and a device name, and the component keeps only the search state. In a browser the
 * search button is hidden for network printers, so typing is the one way left there.
 */
import { Search } from "lucide-react";
import { useState } from "react";
import { messageErreur, notifier } from "@/core/device/notifications";
import { estNatif } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { type AppareilTrouve, chargerPontNatif } from "@/devices/hosts/pontNatif";
import { analyserAdresseReseau, type Imprimante, type TypeImprimante } from "@/devices/output/imprimantes";
import { choisirAppareil } from "@/devices/output/transports";
import { Bouton } from "@/ui/blocks/Bouton";
import { Champ } from "@/ui/forms/Champ";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { Saisie } from "@/ui/forms/Saisie";

/**
 * Both fields travel together, so a device name doesn't stay behind next to an address it doesn't
 * belong to.
 */
type Appareil = Pick<Imprimante, "adresse" | "appareil">;

const chercherParHote = async (type: TypeImprimante): Promise<AppareilTrouve[]> => {
  const pont = await chargerPontNatif();
  // Without a bridge the optional call gives undefined, which becomes an empty list: the screen
  // then reports no device found instead of failing.
  return (await (type === "reseau" ? pont?.chercherReseau() : pont?.imprimantes(type))) ?? [];
};

/**
 * The choisi flag matters only for the browser's chooser; the two searches keep the same label
 * whether or not a device is set.
 */
function libelleRecherche(type: TypeImprimante, choisi: boolean): string {
  if (type === "reseau") return traduire("Rechercher sur le réseau");
  if (estNatif()) return traduire("Rechercher");
  return choisi ? traduire("Changer") : traduire("Choisir l'imprimante");
}

interface Proprietes {
  imprimante: Imprimante;
  onChange: (appareil: Appareil) => void;
}

/** Which device a printer record stands for: typed, found by the host, or picked in the browser's own chooser. */
export function ChoixAppareilImprimante({ imprimante, onChange }: Proprietes) {
  const { type, adresse = "", appareil } = imprimante;
  // Undefined means no search has finished, while an empty array means one found nothing; only the
  // latter shows the message. FenetreSaisieImprimante keys this component by connection type, so
  // changing type drops the results.
  const [trouves, setTrouves] = useState<AppareilTrouve[]>();
  const [recherche, setRecherche] = useState(false);
  const reseau = type === "reseau";

  const chercher = async () => {
    setRecherche(true);
    // Clears the previous results first, so an old list can't be picked from while the new search
    // runs.
    setTrouves(undefined);
    try {
      if (estNatif()) setTrouves(await chercherParHote(type));
      else onChange(await choisirAppareil(type));
    } catch (erreur) {
      // The chooser was closed without a choice.
      if (!(erreur instanceof DOMException && erreur.name === "NotFoundError"))
        notifier(traduire("Recherche impossible"), { ton: "erreur", detail: messageErreur(erreur) });
    }
    setRecherche(false);
  };

  return (
    <>
      {reseau && <AdresseReseau adresse={adresse} onChange={onChange} />}
      <div className="flex flex-wrap items-center justify-between gap-3">
        <div className="min-w-0">
          <p className="text-xs text-encre-3">{traduire("Appareil")}</p>
          <p className="text-sm font-medium wrap-anywhere">
            {appareil || (reseau && adresse) || traduire("Aucun appareil choisi")}
          </p>
        </div>
        {(estNatif() || !reseau) && (
          <Bouton icone={Search} chargement={recherche} onClick={chercher}>
            {libelleRecherche(type, !!(adresse || appareil))}
          </Bouton>
        )}
      </div>
      <div aria-live="polite" className="contents">
        {trouves?.length === 0 && (
          <p className="text-petit text-encre-3">{traduire("Aucun appareil trouvé.")}</p>
        )}
      </div>
      {!!trouves?.length && (
        <GroupeChoix
          libelle={traduire("Appareils trouvés")}
          options={trouves.map((un) => ({ id: un.adresse, libelle: un.nom, detail: un.adresse }))}
          valeur={adresse}
          onChoisir={(id) =>
            onChange({ adresse: id, appareil: trouves.find((un) => un.adresse === id)?.nom })
          }
          className="grid-cols-1"
        />
      )}
    </>
  );
}

function AdresseReseau({ adresse, onChange }: { adresse: string; onChange: (appareil: Appareil) => void }) {
  // Parsed on each render for the hint and the invalid mark only. The trimmed text goes up as
  // typed, and preparer in FenetreSaisieImprimante puts it in host:port form. Typing also clears
  // the device name, which described the earlier address.
  const lue = analyserAdresseReseau(adresse);
  return (
    <Champ
      libelle={traduire("Adresse IP")}
      aide={
        lue
          ? traduire("Port {port}", { port: lue.port })
          : traduire("Ex. : 192.168.1.50 (port 9100), ou 192.168.1.50:9101")
      }
    >
      <Saisie
        value={adresse}
        onChange={({ target }) => onChange({ adresse: target.value.trim(), appareil: undefined })}
        aria-invalid={!!adresse && !lue}
        placeholder="192.168.1.50"
        inputMode="url"
        autoComplete="off"
        autoCapitalize="none"
        spellCheck={false}
      />
    </Champ>
  );
}
