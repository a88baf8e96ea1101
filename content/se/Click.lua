return require "parts/Sound" {{0, 1200, 0.05, 0.4, 700}, {0, nil, 0.01, 0.2}}
