-- A little horn, when a letter has come.
return require "parts/Sound" {{0, "G4", 0.2, 0.35}, {0.16, "C5", 0.2, 0.35}, {0.32, "E5", 0.2, 0.35}, {0.48, "G5", 0.6, 0.4}, {0.48, "C5", 0.6, 0.2}}
