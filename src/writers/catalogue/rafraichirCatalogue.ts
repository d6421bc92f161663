import { relireDonnees } from "@/core/data/donneesLocales";
import { erreurHorsLigne, sansTarder } from "@/core/device/appelServeur";
import { telechargerCatalogue } from "@/replication/telechargerCatalogue";

/** Brings in what the server's catalogue holds by now: a record just made there comes back a moment later by itself. */
export async function rafraichirCatalogue(): Promise<void> {
  await sansTarder(telechargerCatalogue()).catch(() => {
    throw erreurHorsLigne();
  });
  await relireDonnees();
}
