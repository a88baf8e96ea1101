-- The music of fights: quick, over a marching bass.
local Sound = require "parts/Sound"

local Beat = 0.19
local chords = {
    {"A2", "C4", "E4"}, {"F2", "A3", "C4"}, {"C3", "E4", "G4"}, {"G2", "B3", "D4"}, {"A2", "C4", "E4"}, {"F2", "A3", "C4"}, {"G2", "B3", "D4"}, {"E2", "B3", "G#4"},
}
local melody = "A4 - C5 - E5 - C5 D5 E5 - D5 - C5 - A4 - G4 - C5 - E5 - D5 C5 D5 - B4 - G4 - B4 - " ..
    "A4 - C5 - E5 - C5 D5 F5 - E5 - D5 - C5 - D5 - E5 - F5 - D5 - E5 - - G#4 B4 - E5 -"

local tones, beat = {}, 0
for bar, chord in ipairs(chords) do
    for i = 0, 7 do
        local start = ((bar - 1) * 8 + i) * Beat
        tones[#tones + 1] = {start, chord[1], 0.34, i % 4 == 0 and 0.22 or 0.14}
        if i % 4 == 0 then tones[#tones + 1] = {start, 130, 0.16, 0.3, 45} end     -- drum
        if i % 4 == 2 then tones[#tones + 1] = {start, nil, 0.12, 0.06} end
        if i == 0 or i == 3 or i == 6 then
            for note = 2, 3 do tones[#tones + 1] = {start, chord[note], 0.5, 0.06} end
        end
    end
end
for note in melody:gmatch "%S+" do
    if note ~= "-" then tones[#tones + 1] = {beat * Beat, note, 0.7, 0.12} end
    beat = beat + 1
end
return Sound(tones, beat * Beat)
