return require "parts/Sound" {{0, 2200, 0.16, 0.4, 1100}, {0.2, 2500, 0.2, 0.4, 1200}}
