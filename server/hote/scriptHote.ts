/** As a text: what a bundler does to a function would not run in the page. */
export const scriptHote = (plateforme: "android" | "windows", adresse: string): string => `
(() => {
  const suiveurs = new Map();
  globalThis.hoteMavek = {
    plateforme: ${JSON.stringify(plateforme)},
    misesAJour: true,
    async appeler(commande, valeurs) {
      const reponse = await fetch(${JSON.stringify(adresse)} + "/" + commande, {
        method: "POST",
        body: JSON.stringify(valeurs),
      });
      const lecteur = reponse.body.pipeThrough(new TextDecoderStream()).getReader();
      for (let reste = ""; ; ) {
        const { value, done } = await lecteur.read();
        if (done) throw "Le programme hôte s’est arrêté.";
        const lignes = (reste + value).split("\\n");
        reste = lignes.pop();
        for (const ligne of lignes) {
          const { evenement, charge, resultat, echec } = JSON.parse(ligne);
          if (echec !== undefined) throw echec;
          if (!evenement) return resultat;
          for (const suivre of suiveurs.get(evenement) ?? []) suivre(charge);
        }
      }
    },
    ecouter(evenement, suivre) {
      suiveurs.set(evenement, [...(suiveurs.get(evenement) ?? []), suivre]);
      return () => suiveurs.set(evenement, suiveurs.get(evenement).filter((un) => un !== suivre));
    },
    definirTheme(clair) {
      document.documentElement.dataset.fenetre = clair ? "clair" : "sombre";
    },
  };
})();
`;
