-- Finds are things that lie about in the meadow: leaves, pebbles, lost buttons. The monsters send them to the player
-- with their letters, to be taken into the bag. Each find has a number, from which its kind and its colour follow.
local Texts = require 'Texts'
local Finds = {Kinds = 12}

local Icons = 1           -- stands for the table client/ABFileConfigIcon in SetImageSprite
local Gathered = 2400     -- finds that are in the bag from the beginning
local common = {1, 1, 1, 1, 2, 2, 2, 3, 3, 4, 4, 4, 4, 5, 5, 5, 6, 6, 6, 7, 7, 8, 8, 9, 9, 10, 10, 11, 12}  -- kinds, some of them rare
local colors = {
    Color(0.56, 0.81, 0.42), Color(0.96, 0.64, 0.35), Color(1, 0.7, 0.78), Color(0.73, 0.7, 0.79), Color(0.85, 0.6, 0.36),
    Color(0.94, 0.44, 0.37), Color(0.48, 0.56, 0.88), Color(0.44, 0.78, 0.84), Color(1, 0.81, 0.36), Color(0.72, 0.61, 0.95),
}

local bag  -- last: the number of the newest find; later: the finds that have come into the bag since the beginning
function Finds.Begin() bag = Player.Recall('Bag') or {last = Gathered, later = {}} end

-- Returns the number of a new find.
function Finds.New()
    bag.last = bag.last + 1
    Player.Remember('Bag', bag)
    return bag.last
end

-- Returns the kind and the colour of a find, both as numbers.
function Finds.LookOf(find)
    local mixed = (find * find % 99991 * 48271 + find * 7919) % 2147483647
    return common[math.floor(mixed / 1000) % #common + 1], math.floor(mixed / 100000) % #colors + 1
end

function Finds.NameOf(find) return Texts.Item((Finds.LookOf(find))) end

function Finds.Show(find, image)
    local kind, color = Finds.LookOf(find)
    UITools.SetImageSprite(image, Icons, kind)
    image.Color = colors[color]
end

function Finds.ShowKind(kind, image)
    UITools.SetImageSprite(image, Icons, kind)
    image.Color = Color(0.78, 0.64, 0.46)
end

function Finds.Keep(finds)
    for _, find in ipairs(finds) do table.insert(bag.later, find) end
    Player.Remember('Bag', bag)
end

-- All that is in the bag, the latest first; of one kind, if it is given.
function Finds.InBag(kind)
    local found = {}
    local function add(find)
        if not kind or Finds.LookOf(find) == kind then table.insert(found, find) end
    end
    for i = #bag.later, 1, -1 do add(bag.later[i]) end
    for find = Gathered, 1, -1 do add(find) end
    return found
end

return Finds
