return require "parts/Sound" {{0, 260, 0.25, 0.45, 310}, {0, nil, 0.02, 0.15}}
