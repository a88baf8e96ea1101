-- Three rising tones, while somebody gathers strength.
return require "parts/Sound" {{0, 130, 0.9, 0.16, 520}, {0.15, 195, 0.8, 0.16, 780}, {0.3, 260, 0.7, 0.16, 1040}}
