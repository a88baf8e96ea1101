-- Makes a sound from tones. Each is {start, pitch, length, loudness, pitch at its end}: start and length in seconds, a pitch as
-- a note such as "C4" or a number in hertz, loudness from 0 to 1. Without a pitch it is noise. repeats: the seconds after
-- which a tune begins again, or sooner if all its tones are over by then; tones that are still heard go on over the new beginning.
local Rate = 22050
local Steps = {C = -9, D = -7, E = -5, F = -4, G = -2, A = 0, B = 2}

local function hertz(pitch)
    if type(pitch) == "number" then return pitch end
    local note, sharp, octave = pitch:match "^(%u)(#?)(%d)$"
    return 440 * 2 ^ ((Steps[note] + #sharp) / 12 + octave - 4)
end

local function bytes(number, count)
    local text = ""
    for _ = 1, count do
        text = text .. string.char(number % 256)
        number = math.floor(number / 256)
    end
    return text
end

local function wav(samples, count)
    local parts = {"RIFF", bytes(count * 2 + 36, 4), "WAVEfmt ", bytes(16, 4), bytes(1, 2), bytes(1, 2), bytes(Rate, 4),
                   bytes(Rate * 2, 4), bytes(2, 2), bytes(16, 2), "data", bytes(count * 2, 4)}
    for i = 1, count do
        local sample = math.floor(math.max(-1, math.min(1, samples[i] or 0)) * 32767) % 65536
        parts[#parts + 1] = string.char(sample % 256, math.floor(sample / 256))
    end
    return table.concat(parts)
end

return function(tones, repeats)
    local samples, last, noise = {}, 0, 1
    local round = repeats and math.floor(repeats * Rate) or math.huge
    for _, tone in ipairs(tones) do
        local start, pitch, seconds, loudness, ending = unpack(tone, 1, 5)
        local first, count, turn = math.floor(start * Rate), math.floor(seconds * Rate), 0
        local from = pitch and hertz(pitch)
        local to = ending and hertz(ending) or from
        for i = 1, count do
            local part, wave = i / count
            if from then
                turn = turn + 2 * math.pi * (from + (to - from) * part) / Rate
                wave = math.sin(turn) + 0.25 * math.sin(2 * turn) + 0.1 * math.sin(3 * turn)
            else
                noise = noise * 16807 % 2147483647
                wave = noise / 1073741823 - 1
            end
            -- A short rise, so that nothing clicks, then it fades like a bell.
            local fade = math.min(1, i / 60) * (1 - part) ^ 2
            local place = first + i
            if place > round then place = place - round end
            samples[place] = (samples[place] or 0) + wave * fade * loudness
        end
        last = math.max(last, first + count)
    end
    return AudioClip {File = wav(samples, math.min(last, round))}
end
