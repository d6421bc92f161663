import { Mail, Phone } from "lucide-react";
import type { ReactNode } from "react";
import { traduire } from "@/core/i18n/traduire";
import { lienWhatsApp, telephoneInternational } from "@/core/settings/telephones";
import type { Icone } from "@/ui/theme/classes";
import { BoutonWhatsApp } from "./Bouton";

interface ProprietesLien {
  href: string;
  icone: Icone;
  children: ReactNode;
}

const LienContact = ({ href, icone: Symbole, children }: ProprietesLien) => (
  <a href={href} className="bouton bouton-secondaire h-10 px-3 text-petit">
    <Symbole className="size-4" />
    {children}
  </a>
);

/** Ways to reach somebody; a number that WhatsApp can't reach has no chat. */
export function LiensContact({ telephone, email }: { telephone?: string; email?: string }) {
  const discussion = lienWhatsApp(telephone);
  return (
    <>
      {telephone && (
        <LienContact icone={Phone} href={`tel:+${telephoneInternational(telephone)}`}>
          {traduire("Appeler")}
        </LienContact>
      )}
      {discussion && (
        <BoutonWhatsApp href={discussion} className="h-10">
          WhatsApp
        </BoutonWhatsApp>
      )}
      {email && (
        <LienContact icone={Mail} href={`mailto:${encodeURIComponent(email)}`}>
          {traduire("E-mail")}
        </LienContact>
      )}
    </>
  );
}

interface ProprietesFiche {
  /** Those without a value are left out. */
  coordonnees: readonly { libelle: string; valeur: string | undefined }[];
  /** In place of them, when none has a value. */
  vide: string;
  note?: string;
}

/** Where somebody is found, and what is to be known of them. */
export function FicheCoordonnees({ coordonnees, vide, note }: ProprietesFiche) {
  const connues = coordonnees.filter(({ valeur }) => valeur);
  return (
    <div>
      {connues.length > 0 ? (
        <dl className="grid grid-cols-2 gap-x-6 gap-y-3 sm:grid-cols-3">
          {connues.map(({ libelle, valeur }) => (
            <div key={libelle} className="min-w-0">
              <dt className="text-xs text-encre-3">{libelle}</dt>
              <dd className="text-petit wrap-anywhere">{valeur}</dd>
            </div>
          ))}
        </dl>
      ) : (
        <p className="text-petit text-encre-3">{vide}</p>
      )}
      {note && <p className="mt-3 rounded-lg bg-surface-2 px-3 py-2 text-petit wrap-anywhere">{note}</p>}
    </div>
  );
}
