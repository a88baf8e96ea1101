return require "parts/Sound" {{0, 2000, 0.25, 0.4, 1300}, {0.28, 1400, 0.5, 0.35, 500}}
