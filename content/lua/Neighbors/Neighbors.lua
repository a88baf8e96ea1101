-- The monsters that live in the meadow, also those still in their eggs. They write letters and talk. The key of each
-- consists of the names of its nest and its egg, since players can rename the monsters.
local Character = require 'Neighbors/Character'
local Neighbors = {all = {}}

local byKey = {}

-- Traits that the player has changed are kept for the next run.
local function traitsOf(key, name)
    return Player.Recall(key) or {name = name, mood = 0.5, size = 0.5, color = 1, tint = {1, 1, 1}, jumps = true}
end

-- A monster that has evolved has the fields of `evolves` in the table client/monsters, and all other fields of its old kind.
local function kindOf(kind, model, traits)
    kind.model, kind.family = model, kind.title
    return traits.hasEvolved and setmetatable({evolves = false}, {__index = function(_, key) return kind.evolves[key] or kind[key] end}) or kind
end

-- kinds: the table client/monsters. There is a neighbor for each name in it. The first one of a kind comes from "Egg 1" in its nest.
function Neighbors.Begin(kinds)
    local nests = {}
    for nest in pairs(kinds) do table.insert(nests, nest) end
    table.sort(nests, function(a, b) return kinds[a].title < kinds[b].title end)
    for _, nest in ipairs(nests) do
        for i, name in ipairs(kinds[nest].names) do
            local key = nest .. ' of Egg ' .. i
            local traits = traitsOf(key, name)
            byKey[key] = {key = key, kind = kindOf(kinds[nest], nest, traits), traits = traits}
            table.insert(Neighbors.all, byKey[key])
        end
    end
end

function Neighbors.Remember(neighbor) Player.Remember(neighbor.key, neighbor.traits) end

-- Turns a neighbor into what its kind becomes when it evolves, also for the next run.
function Neighbors.Evolve(neighbor)
    neighbor.traits.hasEvolved = true
    neighbor.kind = kindOf(neighbor.kind, neighbor.kind.model, neighbor.traits)
    Neighbors.Remember(neighbor)
end

function Neighbors.Find(key) return byKey[key] end

local looks = {}  -- a material for each colour: the Color of an image can only make it darker

-- Shows the face of a kind, by its row in the table client/ABFileConfigHead; with the traits of a monster, in the monster's colour.
function Neighbors.ShowHead(image, kind, traits)
    UITools.SetImageSprite(image, 0, kind)
    local color = traits and table.concat(traits.tint, ' ') or 'none'
    if traits and not looks[color] then
        looks[color] = Material.New(Shader.Find('UI/Default'))
        looks[color].MainColor = Character.ColorOf(traits)
    end
    image.Material = looks[color]
end

return Neighbors
