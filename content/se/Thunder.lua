-- Something heavy lands, with a rumble like thunder.
return require "parts/Sound" {{0, 110, 0.9, 0.7, 32}, {0, nil, 0.12, 0.5}, {0.06, nil, 0.7, 0.16}, {0.02, 260, 0.12, 0.3, 80}}
