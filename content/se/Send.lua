return require "parts/Sound" {{0, 500, 0.09, 0.4, 1100}}
