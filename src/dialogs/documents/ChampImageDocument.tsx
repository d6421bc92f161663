/*
 * Lets somebody choose, change or remove a picture printed on documents. The visible button opens
 * a hidden file input; the chosen file is prepared according to its kind, and only the result goes
 * to the owner, who holds the value. This component keeps no picture of its own, just the busy
 * state and the error of the preparation.
 */
import { Trash2, Upload } from "lucide-react";
import { type ChangeEvent, useRef } from "react";
import { traduire } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";
import { Champ } from "@/ui/forms/Champ";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { classes, type Icone } from "@/ui/theme/classes";
import { preparerImageDocument, type SorteImage } from "./preparerImageDocument";

interface Proprietes {
  sorte: SorteImage;
  /** A data address; nothing without a picture. */
  valeur: string | undefined;
  /**
   * Receives undefined when the picture is removed.
   */
  onChange: (image: string | undefined) => void;
  libelle: string;
  aide: string;
  icone: Icone;
}

/** The picture as papers show it, or the place that it will take. */
export const VignetteDocument = ({ valeur, icone: Symbole }: Pick<Proprietes, "valeur" | "icone">) => (
  <span
    className={classes(
      "grid h-16 w-32 shrink-0 place-items-center rounded-lg border p-1.5",
      valeur ? "border-trait bg-white" : "border-dashed border-trait-fort text-encre-3",
    )}
  >
    {valeur ? (
      <img src={valeur} alt="" className="max-h-full max-w-full object-contain" />
    ) : (
      <Symbole className="size-6" />
    )}
  </span>
);

/** A picture that papers carry. */
export function ChampImageDocument({ sorte, valeur, onChange, libelle, aide, icone }: Proprietes) {
  // The input is hidden, so the button presses it through this reference.
  const fichiers = useRef<HTMLInputElement>(null);
  const { occupe, erreur, setErreur, confirmer } = useConfirmation();
  const choisir = ({ target }: ChangeEvent<HTMLInputElement>) => {
    // Taken before the input is emptied, which also empties its list of files. Closing the picker
    // without a choice leaves nothing to do.
    const fichier = target.files?.[0];
    // The same file can be chosen again.
    target.value = "";
    // `onChange` waits for the preparation: when that fails it is not called, and the earlier
    // picture stays.
    if (fichier) void confirmer(async () => onChange(await preparerImageDocument(fichier, sorte)));
  };
  // Clears the error of an earlier choice too, which would otherwise remain below a field that no
  // longer has anything to do with it.
  const retirer = () => {
    setErreur("");
    onChange(undefined);
  };
  return (
    <Champ groupe libelle={libelle} aide={aide} erreur={erreur}>
      <div className="flex flex-wrap items-center gap-3">
        <VignetteDocument valeur={valeur} icone={icone} />
        <Bouton icone={Upload} chargement={occupe} onClick={() => fichiers.current?.click()}>
          {valeur ? traduire("Changer") : traduire("Choisir une image")}
        </Bouton>
        {valeur && (
          <Bouton variante="fantome" icone={Trash2} onClick={retirer}>
            {traduire("Retirer")}
          </Bouton>
        )}
        <input
          ref={fichiers}
          type="file"
          accept="image/*"
          aria-label={libelle}
          onChange={choisir}
          className="hidden"
        />
      </div>
    </Champ>
  );
}
