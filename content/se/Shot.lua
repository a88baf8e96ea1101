-- A shot flies by, with a rising tone.
return require "parts/Sound" {{0, 420, 0.28, 0.3, 1150}, {0, nil, 0.05, 0.15}, {0.05, 840, 0.2, 0.12, 1900}}
