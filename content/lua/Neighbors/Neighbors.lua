-- Everybody who lives in the meadow, also in an egg. They write letters and talk, and are known by the egg they come from, since
-- players give them other names.
local Character = require 'Neighbors/Character'
local Neighbors = {all = {}}

local byKey = {}

-- What the player has made of one is remembered until the next start.
local function traitsOf(key, name)
    return Player.Recall(key) or {name = name, mood = 0.5, size = 0.5, color = 1, tint = {1, 1, 1}, jumps = true}
end

-- Who has evolved is like his kind in all that the table doesn't say of what he is now.
local function kindOf(kind, model, traits)
    kind.model, kind.family = model, kind.title
    return traits.hasEvolved and setmetatable({evolves = false}, {__index = function(_, key) return kind.evolves[key] or kind[key] end}) or kind
end

-- From the table client/monsters: one for each name. The first comes from "Egg 1" in the nest of its kind.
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

-- For good.
function Neighbors.Evolve(neighbor)
    neighbor.traits.hasEvolved = true
    neighbor.kind = kindOf(neighbor.kind, neighbor.kind.model, neighbor.traits)
    Neighbors.Remember(neighbor)
end

function Neighbors.Find(key) return byKey[key] end

local looks = {}  -- a material for each colour: an image's own can only make it darker

-- The face of a kind, as the table client/ABFileConfigHead has them; one of them in its own colour.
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
