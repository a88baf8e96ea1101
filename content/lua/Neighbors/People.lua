-- The player and the others who walk about in the town, on the isle and in the guild hall, by the numbers that they have there. Number 1
-- is the player.
local Texts = require 'Texts'
local People = {
    {model = 'Traveller', head = 11, pet = 'PetSproutling'},
    {model = 'Smith', head = 12, pet = 'PetPebblet', name = 'Ben'},
    {model = 'Sailor', head = 13, pet = 'PetSproutling', name = 'Mia'},
    {model = 'Scholar', head = 14, name = 'Kofi'},
    {model = 'Gardener', head = 15, pet = 'PetPebblet', name = '小雨'},
    Player = 1, Friend = 2,  -- two of these numbers. The friend goes where the server says
}

-- Templates that a place with people preloads, and gives back when the player leaves.
People.Needed = {}
for _, model in ipairs {'Baker', 'Clerk', 'Florist', 'Elder'} do People.Needed[model] = PoolRootType.ACTOR end
for _, who in ipairs(People) do
    People.Needed[who.model] = PoolRootType.ACTOR
    if who.pet then People.Needed[who.pet] = PoolRootType.ACTOR end
end

function People.NameOf(number) return number == People.Player and LuaHelper.GetMe().NickName or People[number].name end

-- With these words, people greet the player.
function People.Greet() return Texts.Dialogue('Hello', People.NameOf(People.Player)) end

return People
