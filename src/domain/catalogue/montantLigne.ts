/**
 * Price × quantity as a whole amount, halves up. Every line is rounded so before it is summed: what a bill asks, its
 * ticket and its refunds then agree to the franc. Quantities have thousandths, so the product is taken in whole numbers.
 */
export const montantLigne = ({ prix, qte }: { prix: number; qte: number }): number =>
  Math.round((prix * Math.round(qte * 1000)) / 1000);
