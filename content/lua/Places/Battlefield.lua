-- The ring of stones, where three from the meadow fight three from the wood.
local Battle = require 'Battle/Battle'
local Neighbors = require 'Neighbors/Neighbors'
local Places = require 'Places/Places'
local Battlefield = {}

local Teams = {{1, 4, 2}, {5, 3, 6}}  -- by turns, so that everybody can evolve
local fights = 0

local function roll(most) return math.min(math.floor(VantorFramework.Util.Random(1, most + 1)), most) end

local function join(neighbor, place, level, traits)
    local kind = neighbor.kind
    return {
        neighbor = neighbor, kind = kind.model, head = kind.head, evolves = kind.evolves and kind.evolves.model, skills = kind.skills,
        level = level, place = place, traits = traits or neighbor.traits,
    }
end

-- Those from the wood have colours that nobody has in the meadow.
function Battlefield.Enter()
    local all, mine, theirs = Neighbors.all, {}, {}
    fights = fights + 1
    for i, number in ipairs(Teams[(fights - 1) % #Teams + 1]) do
        local who, kin, place = all[number], all[roll(#all)], 2 * i - i % 2
        local level = who.traits.hasEvolved and 4 or 3
        table.insert(mine, join(who, place, level))
        local name = LanguageService.Instance:GetFromFile(TextType.UNIT, kin.kind.title)
        table.insert(theirs, join(kin, place, level - 2, {name = name, mood = 0.5, size = 0.5, tint = kin.kind.wild[i]}))
    end
    Battle.Begin {
        mine = mine, theirs = theirs, seed = roll(1000000),
        back = function() Places.Go(Places.Meadow) end, onEvolve = function(hero) Neighbors.Evolve(hero.neighbor) end,
    }
end

return Battlefield
