-- An egg hatches: its shell cracks twice, and three high notes follow.
return require "parts/Sound" {
    {0, nil, 0.05, 0.5}, {0.12, nil, 0.08, 0.6}, {0.14, 300, 0.06, 0.3, 150},
    {0.25, "G5", 0.3, 0.25}, {0.33, "C6", 0.3, 0.25}, {0.41, "E6", 0.5, 0.25},
}
