-- A foot on the ground.
return require "parts/Sound" {{0, 130, 0.07, 0.35, 60}, {0, nil, 0.03, 0.05}}
