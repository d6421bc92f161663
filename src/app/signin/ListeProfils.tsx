/*
 * Grid of people to pick from, where each card is a button that hands the whole profile back to
 * the caller; the list itself keeps no state and knows nothing of what a choice leads to.
 */
import { libelleRole } from "@/core/access/libellesRoles";
import { AvatarRole } from "@/ui/blocks/Avatars";

interface Profil {
  nom: string;
  role: string;
  /**
   * When absent or an empty string, the card shows the label of the role in its place.
   */
  fonction?: string;
}

/**
 * Generic so that `onChoisir` receives the caller's own type, with its extra fields, and not the
 * bare `Profil`.
 */
interface ProprietesListe<P extends Profil> {
  profils: readonly P[];
  /**
   * Serves as the React key, so it must differ between the profiles of one list; names alone may
   * repeat.
   */
  cle: (profil: P) => string;
  onChoisir: (profil: P) => void;
}

export const ListeProfils = <P extends Profil>({ profils, cle, onChoisir }: ProprietesListe<P>) => (
  <ul className="mt-8 grid gap-3 min-[420px]:grid-cols-2 md:grid-cols-3">
    {profils.map((profil) => (
      <li key={cle(profil)} className="min-w-0">
        <button
          type="button"
          onClick={() => onChoisir(profil)}
          className="carte flex h-full w-full items-center gap-3.5 p-3.5 text-left transition-[border-color,transform] duration-150 hover:border-laiton active:scale-98 min-[420px]:flex-col min-[420px]:px-3 min-[420px]:py-5 min-[420px]:text-center"
        >
          <AvatarRole nom={profil.nom} role={profil.role} taille="lg" />
          <span className="min-w-0 max-w-full">
            <span className="line-clamp-2 font-semibold wrap-anywhere">{profil.nom}</span>
            <span className="mt-0.5 line-clamp-2 text-xs text-encre-3">
              {profil.fonction || libelleRole(profil.role)}
            </span>
          </span>
        </button>
      </li>
    ))}
  </ul>
);
