return require "parts/Sound" {{0, 330, 0.22, 0.5, 240}, {0, 905, 0.08, 0.25}, {0, nil, 0.015, 0.3}}
