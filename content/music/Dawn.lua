-- The music of the login screen: a music box over four slow chords.
local Sound = require "parts/Sound"

local Beat = 0.6
local chords = {{"F2", "C4", "A4"}, {"D3", "A3", "F4"}, {"B2", "F4", "D5"}, {"C3", "G4", "E5"}}
local melody = "C6 - A5 F5 G5 - A5 - - - F5 - A5 C6 D6 - C6 - A5 - G5 - - - F5 G5 A5 - G5 - - -"

local tones, beat = {}, 0
for bar, chord in ipairs(chords) do
    for i, note in ipairs(chord) do
        tones[#tones + 1] = {((bar - 1) * 8 + (i - 1) * 2) * Beat, note, 6, 0.09}
    end
end
for note in melody:gmatch "%S+" do
    if note ~= "-" then tones[#tones + 1] = {beat * Beat, note, 2.5, 0.08} end
    beat = beat + 1
end
return Sound(tones, beat * Beat)
