import { construireAuBesoin } from "../../scripts/construire";

/** Before the journeys: they open the built application. */
export default construireAuBesoin;
