-- The song of a monster, which can be repeated without a pause.
return require "parts/Sound" ({
    {0, "C5", 0.5, 0.3}, {0.4, "E5", 0.5, 0.3}, {0.8, "G5", 0.7, 0.3}, {1.4, "E5", 0.3, 0.25},
    {1.6, "F5", 0.5, 0.3}, {2, "D5", 0.5, 0.3}, {2.4, "G4", 0.8, 0.3}, {2.4, "B4", 0.8, 0.15},
}, 3.2)
