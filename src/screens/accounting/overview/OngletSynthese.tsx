import type { ProprietesOnglet } from "../proprietesOnglet";
import { CarteCharges } from "./CarteCharges";
import { CarteControles } from "./CarteControles";
import { CarteEngagements } from "./CarteEngagements";
import { CarteTresorerie } from "./CarteTresorerie";
import { CourbesResultat } from "./CourbesResultat";

/** The period at a glance: what it earned, where the money went and stands, and what is owed. */
export const OngletSynthese = ({ comptes, aller }: ProprietesOnglet) => (
  <>
    <CourbesResultat comptes={comptes} />
    <div className="grid items-start gap-4 lg:grid-cols-2">
      <CarteControles comptes={comptes} onVerifier={() => aller("verifier")} />
      <CarteCharges comptes={comptes} />
      <CarteTresorerie comptes={comptes} />
      <CarteEngagements comptes={comptes} />
    </div>
  </>
);
