/*
 * Draws the part of the employee form where a portrait and identity documents are picked,
 * previewed and withdrawn. Both halves share the form handed down as `de`: they read its values,
 * write back through `de.changer`, and combine those values with what the local store already
 * holds for the employee. A picked file goes through preparation first, and enters the form with
 * its own id only if that succeeds. Withdrawing a stored file merely marks it in the form, so the
 * store is read here but never written.
 */
import { Camera, Plus, Trash2 } from "lucide-react";
import { type ChangeEvent, useRef, useState } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { useListes } from "@/core/data/useListes";
import { messageErreur, notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { documentsEmploye, MAX_PIECES } from "@/domain/staff/fichiersEmploye";
import { Bouton } from "@/ui/blocks/Bouton";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import type { FichierPrepare } from "@/writers/staff/fichiersEmploye";
import type { De, FichierChoisi } from "./ChampsEmploye";
import { PhotoEmploye } from "./PhotoEmploye";
import { preparerPhoto, preparerPiece } from "./preparerFichier";
import { VignetteFichier } from "./VignetteFichier";

/**
 * The id is drawn once, when the file is chosen, and stays with it in the form. The save passes it
 * on as the document's id, so a second try hands over the same one, and a newly chosen document
 * also uses it as its React key.
 */
const choisi = (fichier: FichierPrepare): FichierChoisi => ({ ...fichier, id: tirerId("document_employe") });

/**
 * `accept` and `multiple` go straight to the input, while the label and the callback are taken out
 * first. The callback must cope with an empty list.
 */
interface ProprietesChoix {
  libelle: string;
  accept: string;
  multiple?: boolean;
  onChoisir: (fichiers: readonly File[]) => void;
}

/** The file picker behind a button, which may be asked for the same file again. */
function useFichiers({ libelle, onChoisir, ...reste }: ProprietesChoix) {
  // The caller has to render `element` as well as call `demander`: the ref is null until the input
  // is mounted, and the click then does nothing.
  const champ = useRef<HTMLInputElement>(null);
  const choisir = ({ target }: ChangeEvent<HTMLInputElement>) => {
    // The files are copied before the reset below, because clearing the value of a file input also
    // empties its file list.
    const fichiers = [...(target.files ?? [])];
    // Browsers fire no change event when the selection stays the same, so a file that was refused
    // or withdrawn could not be picked again without this.
    target.value = "";
    onChoisir(fichiers);
  };
  const element = (
    <input {...reste} ref={champ} type="file" aria-label={libelle} onChange={choisir} className="hidden" />
  );
  return { element, demander: () => champ.current?.click() };
}

/** A portrait and copies of the identity document; nothing is stored before the form is. */
export function ChampsFichiers({ de, employeId = "" }: De & { employeId?: string }) {
  return (
    <SectionFormulaire titre={traduire("Photo et pièce d’identité")}>
      <Portrait de={de} employeId={employeId} />
      <Pieces de={de} employeId={employeId} />
    </SectionFormulaire>
  );
}

/**
 * The form's `photo` has three states: undefined leaves the stored portrait alone, null asks for
 * its removal, and an object is a newly prepared file.
 */
function Portrait({ de, employeId }: De & { employeId: string }) {
  const { nom, photo } = useValeurs(de, (valeurs) => valeurs);
  // The selector returns a boolean, so changes in the store redraw this part only when the answer
  // flips.
  const stockee = useStore(donneesLocales, (donnees) => !!documentsEmploye(donnees, employeId).photo);
  // The form wins over the store once it has been touched. With a stored portrait, undefined gives
  // true, but null gives false although the portrait is still stored, so the button offers to add
  // one.
  const presente = photo === undefined ? stockee : photo !== null;
  const { element, demander } = useFichiers({
    libelle: traduire("Photo"),
    accept: "image/*",
    // Without a file the form keeps the state it had, which matters because writing undefined here
    // would cancel a removal already asked for.
    onChoisir: ([fichier]) => {
      if (!fichier) return;
      // A refused file only raises a notice: the form is changed in the success branch alone, so
      // an earlier choice survives.
      preparerPhoto(fichier).then(
        (prepare) => de.changer({ photo: choisi(prepare) }),
        (echec) => notifier(traduire("Photo refusée"), { ton: "erreur", detail: messageErreur(echec) }),
      );
    },
  });
  return (
    <div className="flex items-center gap-4">
      <PhotoEmploye
        employeId={employeId}
        nom={nom.trim() || "?"}
        taille="xl"
        fichier={photo === null ? null : photo?.blob}
      />
      <div className="min-w-0">
        <div className="flex flex-wrap gap-2">
          <Bouton taille="sm" icone={Camera} onClick={demander}>
            {presente ? traduire("Changer la photo") : traduire("Ajouter une photo")}
          </Bouton>
          {presente && (
            <Bouton taille="sm" variante="fantome" icone={Trash2} onClick={() => de.changer({ photo: null })}>
              {traduire("Retirer la photo")}
            </Bouton>
          )}
        </div>
        <p className="mt-1.5 text-xs leading-4.5 text-encre-3">
          {traduire(
            "De face, le visage bien visible : elle s’affiche sur sa fiche et dans la liste du personnel.",
          )}
        </p>
      </div>
      {element}
    </div>
  );
}

/**
 * Shows stored and newly chosen documents in one grid, though they leave it differently: a stored
 * one has its id added to `retirees`, a new one is simply dropped from `pieces`.
 */
function Pieces({ de, employeId }: De & { employeId: string }) {
  const { pieces, retirees } = useValeurs(de, (valeurs) => valeurs);
  const [occupe, setOccupe] = useState(false);
  const fichiers = useListes();
  const stockees = documentsEmploye(fichiers, employeId).pieces.filter(({ _id }) => !retirees.includes(_id));
  // A withdrawal frees its place at once, before anything is saved. With three stored, one of them
  // marked and one newly chosen, 2 + 1 places are taken.
  const place = MAX_PIECES - stockees.length - pieces.length;
  // Prepares the files one after the other, and takes no more than the places free when the picker
  // was answered.
  const preparer = async (choisis: readonly File[]) => {
    setOccupe(true);
    for (const fichier of choisis.slice(0, place))
      try {
        // The try sits inside the loop so that one refused file is reported by name and the next
        // ones still get their turn.
        const prepare = await preparerPiece(fichier);
        // The list is read afresh from the form after each wait. The `pieces` of this render would
        // be out of date: with two files chosen, adding the second to it would lose the first.
        de.changer({ pieces: [...de.etat.getState().valeurs.pieces, choisi(prepare)] });
      } catch (echec) {
        const detail = joindre(fichier.name, messageErreur(echec));
        notifier(traduire("Fichier refusé"), { ton: "erreur", detail });
      }
    setOccupe(false);
  };
  const { element, demander } = useFichiers({
    libelle: traduire("Pièce d’identité"),
    accept: "image/*,application/pdf",
    multiple: true,
    onChoisir: (choisis) => void preparer(choisis),
  });
  // All places being free means nothing is stored or chosen, so one wide button stands in for the
  // grid. Otherwise the small button shows for as long as a place is left.
  const aucune = place === MAX_PIECES;
  return (
    <div>
      <div className="mb-2 flex items-center justify-between gap-2">
        <span className="text-sm font-medium">
          {traduire("Pièce d’identité (CNI, passeport, carte de séjour)")}
        </span>
        {!aucune && place > 0 && (
          <Bouton taille="sm" variante="fantome" icone={Plus} chargement={occupe} onClick={demander}>
            {traduire("Ajouter")}
          </Bouton>
        )}
      </div>
      {aucune ? (
        <button
          type="button"
          disabled={occupe}
          onClick={demander}
          className="min-h-16 w-full rounded-xl border border-dashed border-trait-fort px-4 py-3 text-petit text-encre-2 hover:bg-surface-2"
        >
          {occupe
            ? traduire("Préparation du fichier…")
            : traduire("Photographier le recto et le verso, ou choisir un PDF")}
        </button>
      ) : (
        <div className="grid grid-cols-3 gap-3 sm:grid-cols-4">
          {stockees.map(({ _id, nom, mime }) => (
            <VignetteFichier
              key={_id}
              source={_id}
              nom={nom}
              mime={mime}
              onRetirer={() => de.changer({ retirees: [...retirees, _id] })}
            />
          ))}
          {pieces.map((piece) => (
            <VignetteFichier
              key={piece.id}
              source={piece.blob}
              nom={piece.nom}
              mime={piece.mime}
              onRetirer={() => de.changer({ pieces: pieces.filter((autre) => autre !== piece) })}
            />
          ))}
        </div>
      )}
      <p className="mt-1.5 text-xs leading-4.5 text-encre-3">
        {traduire("Photo réduite sur l’appareil pour rester lisible et légère ; PDF de 3 Mo au plus.")}
      </p>
      {element}
    </div>
  );
}
