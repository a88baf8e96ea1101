-- A soft tune over four chords.
local Sound = require "parts/Sound"

local Beat = 0.5
local chords = {{"C3", "E4", "G4"}, {"A2", "C4", "E4"}, {"F2", "A3", "C4"}, {"G2", "B3", "D4"}}
local melody = "G5 - E5 - C5 D5 E5 - A5 - G5 E5 C5 - - - A4 - C5 - F5 - E5 - D5 - - E5 D5 - - -"

local tones, beat = {}, 0
for bar, chord in ipairs(chords) do
    for half = 0, 1 do
        for i, note in ipairs(chord) do
            tones[#tones + 1] = {((bar - 1) * 8 + half * 4 + (i - 1) * 0.5) * Beat, note, 4, 0.1}
        end
    end
end
for note in melody:gmatch "%S+" do
    if note ~= "-" then tones[#tones + 1] = {beat * Beat, note, 2, 0.1} end
    beat = beat + 1
end
return Sound(tones, beat * Beat)
