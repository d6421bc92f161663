/** Ways in and first screen for as long as `app/signin` and the route table don't exist. */
import { type FormEvent, type ReactNode, useState } from "react";
import { donneesLocales } from "@/core/data/magasin";
import { appairerPoste } from "@/core/device/appairage";
import { definirModeDemo, enregistrerPoste } from "@/core/device/poste";
import { Bouton } from "@/ui/blocks/Bouton";
import { LogoMarque } from "@/ui/blocks/LogoMarque";

/**
 * Shared frame of these screens: a narrow centred column with the logo and a title above the
 * content.
 */
function Cadre({ titre, children }: { titre: string; children: ReactNode }) {
  return (
    <main className="mx-auto flex min-h-dvh max-w-sm flex-col justify-center gap-4 p-5">
      <LogoMarque taille="lg" />
      <h1 className="font-semibold text-[22px]">{titre}</h1>
      {children}
    </main>
  );
}

/**
 * Both props are optional, for a device that was never paired. The sentence about erased data
 * appears only together with a `motif`, since it is nested in the same alert.
 */
export function EcranAppairage({ motif, donneesEffacees }: { motif?: string; donneesEffacees?: boolean }) {
  const [code, setCode] = useState("");
  // An empty string stands for no error and keeps the alert out of the page.
  const [erreur, setErreur] = useState("");
  const appairer = async (evenement: FormEvent) => {
    // Stops the browser's own form submission, which would load a new page before the pairing
    // request is answered.
    evenement.preventDefault();
    try {
      // Spaces around the code and lower case are accepted: " ab12-cd34 " is sent as "AB12-CD34".
      // The hyphen is kept.
      enregistrerPoste(await appairerPoste(code.trim().toUpperCase()));
      definirModeDemo(false);
      location.reload();
    } catch (echec) {
      // Whatever is thrown ends up as text: the message of an Error, or the value itself converted
      // to a string.
      setErreur(echec instanceof Error ? echec.message : String(echec));
    }
  };
  return (
    <Cadre titre="Associer ce poste">
      {motif && (
        <p role="alert" className="text-danger">
          <b>{motif}</b>{" "}
          {donneesEffacees && "Les données de l'établissement ont été effacées de cet appareil."}
        </p>
      )}
      <form onSubmit={appairer} className="flex flex-col gap-3">
        <label className="flex flex-col gap-1">
          Code d'appairage
          <input
            value={code}
            onChange={(e) => setCode(e.target.value)}
            placeholder="XXXX-XXXX"
            className="h-11 rounded-lg border border-trait-fort bg-surface px-3"
          />
        </label>
        {erreur && (
          <p role="alert" className="text-danger">
            {erreur}
          </p>
        )}
        <Bouton type="submit">Associer ce poste</Bouton>
      </form>
    </Cadre>
  );
}

/**
 * Accepts either a token or an address with its code, and uses none of them: the content is fixed.
 */
export function EcranLienAcces(_: { jeton?: string; adresse?: string; code?: string }) {
  return <Cadre titre="Accès du personnel">Bientôt disponible.</Cadre>;
}

export function TableRoutes() {
  // The selector picks the accounts alone, and the list below is empty as long as there are none.
  const utilisateurs = donneesLocales((donnees) => donnees.utilisateurs);
  return (
    <Cadre titre="Les écrans arrivent bientôt">
      <ul>
        {utilisateurs.map(({ _id, nom }) => (
          <li key={_id}>{nom}</li>
        ))}
      </ul>
    </Cadre>
  );
}
