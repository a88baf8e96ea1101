-- A wooden door on old hinges.
return require "parts/Sound" {{0, 210, 0.28, 0.12, 290}, {0.05, 320, 0.22, 0.06, 250}, {0.3, 95, 0.12, 0.35, 60}}
