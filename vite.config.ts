import { defineConfig } from "vite";

export default defineConfig({
  build: {
    target: "es2022",
    rolldownOptions: {
      input: ["index.html", "phone.html", "tablet.html"],
      checks: { circularDependency: true },
    },
  },
});
