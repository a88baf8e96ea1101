-- The ring of stones, where three monsters from the meadow fight wild ones.
local json = require 'cjson'
local Battle = require 'Battle/Battle'
local Neighbors = require 'Neighbors/Neighbors'
local Places = require 'Places/Places'
local Texts = require 'Texts'
local Battlefield = {}

local Teams = {{1, 4, 2}, {5, 3, 6}}  -- neighbors by their numbers; each team has its turn, so that everybody can evolve
local fights = 0

local function roll(most) return math.min(math.floor(VantorFramework.Util.Random(1, most + 1)), most) end

local function join(neighbor, place, level, traits)
    local kind = neighbor.kind
    return {
        neighbor = neighbor, kind = kind.model, head = kind.head, evolves = kind.evolves and kind.evolves.model, skills = kind.skills,
        level = level, place = place, traits = traits or neighbor.traits,
    }
end

local function gather()
    local mine = {}
    fights = fights + 1
    for i, number in ipairs(Teams[(fights - 1) % #Teams + 1]) do
        local who = Neighbors.all[number]
        table.insert(mine, join(who, 2 * i - i % 2, who.traits.hasEvolved and 4 or 3))
    end
    return mine
end

local function begin(mine, theirs, back, onWin)
    Battle.Begin {
        mine = mine, theirs = theirs, seed = roll(1000000), back = back, onWin = onWin, onEvolve = function(hero) Neighbors.Evolve(hero.neighbor) end,
    }
end

local function nameOf(kind) return Texts.Unit(kind.title) end

-- Begins a fight against wild monsters. They have colours that nobody has in the meadow.
function Battlefield.Enter()
    local mine, theirs = gather(), {}
    for i, who in ipairs(mine) do
        local kin = Neighbors.all[roll(#Neighbors.all)]
        local traits = {name = nameOf(kin.kind), mood = 0.5, size = 0.5, tint = kin.kind.wild[i]}
        table.insert(theirs, join(kin, who.place, who.level - 2, traits))
    end
    begin(mine, theirs, function() Places.Go(Places.Meadow) end)
end

-- Begins a fight against monsters that the player meets elsewhere. wild: a list of {kind = 'Pebblet', hasEvolved = true,
-- place = 1, level = 3, size = 0.5, tint = {1, 0.6, 0.4}}. The places 1, 3 and 5 are in front, and 2, 4 and 6 behind them.
-- back(hasWon) is called when the player presses the button at the end of the fight, and has to lead to another place. onWin(),
-- which may be missing, is called as soon as the fight is won, even if the player then leaves by another way.
function Battlefield.Fight(wild, back, onWin)
    local kinds, theirs = json.decode(VantorFramework.ResourceManager.LoadConfig('client/monsters')), {}
    for _, who in ipairs(wild) do
        local kind = kinds[who.kind]
        local now = who.hasEvolved and kind.evolves or kind
        table.insert(theirs, {
            kind = now.model or who.kind, head = now.head, skills = kind.skills, level = who.level, place = who.place,
            traits = {name = nameOf(now), mood = 0.5, size = who.size, tint = who.tint},
        })
    end
    begin(gather(), theirs, back, onWin)
end

return Battlefield
