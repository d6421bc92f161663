import { Camera, Trash2 } from "lucide-react";
import { type ChangeEvent, memo, useRef } from "react";
import { useStore } from "zustand";
import type { Ligne } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { teinteDeNom } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { photoEnDataUrl } from "@/ui/forms/images";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { classes } from "@/ui/theme/classes";
import { iconeArticle } from "./iconesParMotCle";

interface ProprietesVignette {
  nom: string;
  photo?: string;
  /** Text that gives the hue: the same for all the articles of a category. */
  teinteDe: string;
  /** Read after the name when the icon is chosen; `teinteDe` stands in when it is absent. */
  categorie?: string;
  /** Size and corners. */
  className?: string;
}

/** The picture of an article: its photo, or an icon drawn from its name on the hue of its category. */
export const VignetteArticle = memo(function VignetteArticle({
  nom,
  photo,
  teinteDe,
  categorie,
  className = "size-11 rounded-lg",
}: ProprietesVignette) {
  if (photo)
    return (
      <img
        src={photo}
        alt=""
        loading="lazy"
        decoding="async"
        draggable={false}
        className={classes("shrink-0 bg-surface-2 object-cover", className)}
      />
    );
  // An article can reach a till without its category.
  const teinte = teinteDe || nom;
  const Icone = iconeArticle(nom, categorie || teinte);
  return (
    <span
      aria-hidden="true"
      className={classes(teinteDeNom(teinte), "grid shrink-0 place-items-center overflow-hidden", className)}
    >
      <span className="grid aspect-square h-[64%] max-h-14 place-items-center rounded-full bg-white/30 sombre:bg-white/6">
        <Icone className="size-[56%]" />
      </span>
    </span>
  );
});

/** The picture of what a line sells, which may have left the catalogue since. */
export function VignetteLigne({ ligne: { nom, produitId } }: { ligne: Pick<Ligne, "nom" | "produitId"> }) {
  const produit = useStore(donneesLocales, ({ produits }) => indexerParId(produits).get(produitId));
  const categorieId = produit?.categorieId ?? produitId;
  const categorie = useStore(donneesLocales, ({ categories }) => indexerParId(categories).get(categorieId));
  return (
    <VignetteArticle nom={nom} photo={produit?.photo} teinteDe={categorieId} categorie={categorie?.nom} />
  );
}

interface ProprietesChoixPhoto {
  nom: string;
  photo?: string;
  teinteDe: string;
  /** Nothing when the photo was removed. */
  onChange: (photo: string | undefined) => void;
}

/** Takes or removes the photo of an article; the form around it saves the record. */
export function ChoixPhotoArticle({ nom, photo, teinteDe, onChange }: ProprietesChoixPhoto) {
  const fichiers = useRef<HTMLInputElement>(null);
  const { occupe, erreur, setErreur, confirmer } = useConfirmation();

  const choisir = ({ target }: ChangeEvent<HTMLInputElement>) => {
    const fichier = target.files?.[0];
    target.value = "";
    if (fichier) void confirmer(async () => onChange(await photoEnDataUrl(fichier)));
  };

  return (
    <div className="flex items-center gap-4">
      <VignetteArticle nom={nom || "?"} photo={photo} teinteDe={teinteDe} className="size-20 rounded-xl" />
      <div className="min-w-0">
        <div className="flex flex-wrap gap-2">
          <Bouton taille="sm" icone={Camera} chargement={occupe} onClick={() => fichiers.current?.click()}>
            {photo ? traduire("Changer la photo") : traduire("Ajouter une photo")}
          </Bouton>
          {photo && (
            <Bouton
              taille="sm"
              variante="fantome"
              icone={Trash2}
              onClick={() => {
                setErreur("");
                onChange(undefined);
              }}
            >
              {traduire("Retirer")}
            </Bouton>
          )}
        </div>
        <input
          ref={fichiers}
          type="file"
          accept="image/*"
          aria-label={traduire("Photo de l’article")}
          onChange={choisir}
          className="hidden"
        />
        <p
          role="status"
          className={classes("mt-1.5 text-xs leading-4.5", erreur ? "text-danger" : "text-encre-3")}
        >
          {erreur ||
            traduire(
              "Avec l’appareil photo ou depuis la galerie ; réduite automatiquement pour rester légère.",
            )}
        </p>
      </div>
    </div>
  );
}
