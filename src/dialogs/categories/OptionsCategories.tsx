import { useListes } from "@/core/data/useListes";
import { arbreCategories, cheminCategorie } from "@/domain/catalogue/categories";

/** For a `ListeDeroulante`: every category with its path, but one. */
export function OptionsCategories({ sauf }: { sauf?: string }) {
  const { categories } = useListes();
  return arbreCategories(categories).map(
    ({ categorie: { _id } }) =>
      _id !== sauf && (
        <option key={_id} value={_id}>
          {cheminCategorie(categories, _id)}
        </option>
      ),
  );
}
