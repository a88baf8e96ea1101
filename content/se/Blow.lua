-- A soft, heavy blow that hits somebody.
return require "parts/Sound" {{0, 150, 0.16, 0.45, 55}, {0, nil, 0.06, 0.25}, {0.01, 620, 0.05, 0.13, 300}}
