-- Something falls into the bag, and rings.
return require "parts/Sound" {{0, 900, 0.08, 0.3, 1500}, {0.07, "E6", 0.25, 0.2}, {0.13, "A6", 0.4, 0.2}}
