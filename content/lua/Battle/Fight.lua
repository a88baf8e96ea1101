-- The rules of a fight, and nothing of what is seen. All random numbers follow from the seed, so that a fight can be repeated.
--
-- Places of a side have numbers: 1, 3 and 5 stand in front, each with the next one behind it.
local Fight = {}
Fight.__index = Fight

-- What cards and enemies can do. power: the usual damage at level 1. hitsAll: hits everybody on the other side. isNear: the
-- attacker has to run to the target, so there is less damage if either of them stands in the back row. number: the
-- skill's row in the tables of names and of pictures.
Fight.Skills = {
    Strike = {number = 1, power = 20, isNear = true},
    Shot = {number = 2, power = 17},
    GreatBlow = {number = 3, power = 13, hitsAll = true},
}

local HandSize = 4  -- unless a fight says something else
local Most = 2147483647

-- Each side is a list of {kind = 'Pebblet', skills = {'Strike', 'Strike', 'GreatBlow'}, level = 1, place = 3}, which may have more
-- fields; lives = 2 doubles the life. These tables become the fighters, and get the fields number, force (1 or 2), life and mostLife.
function Fight.New(seed, mine, theirs, handSize)
    local fight = setmetatable({
        state = seed % (Most - 1) + 1, sides = {mine, theirs}, fighters = {}, hand = {}, handSize = handSize or HandSize, deck = {}, cards = 0,
    }, Fight)
    for force, side in ipairs(fight.sides) do
        for _, fighter in ipairs(side) do
            for _, skill in ipairs(fighter.skills) do assert(Fight.Skills[skill], 'There is no skill ' .. skill) end
            table.insert(fight.fighters, fighter)
            fighter.number, fighter.force, fighter.mostLife = #fight.fighters, force, (52 + 8 * fighter.level) * (fighter.lives or 1)
            fighter.life = fighter.mostLife
        end
    end
    fight:Draw()
    return fight
end

-- A random number from 1 to most. Only the rules may ask for one, or the same seed would give another fight.
function Fight:Roll(most)
    self.state = self.state * 16807 % Most
    return self.state % most + 1
end

function Fight:Standing(force)
    local standing = {}
    for _, fighter in ipairs(self.sides[force]) do
        if fighter.life > 0 then table.insert(standing, fighter) end
    end
    return standing
end

-- --- Cards: each is {number = , by = , skill = }, and the hand is a list of them ---

function Fight:Shuffle()
    for _, fighter in ipairs(self:Standing(1)) do
        for _, skill in ipairs(fighter.skills) do
            self.cards = self.cards + 1
            table.insert(self.deck, self:Roll(#self.deck + 1), {number = self.cards, by = fighter, skill = skill})
        end
    end
end

-- Takes away the cards of those who have fallen, and fills up the hand.
function Fight:Draw()
    for _, cards in ipairs {self.hand, self.deck} do
        for i = #cards, 1, -1 do
            if cards[i].by.life == 0 then table.remove(cards, i) end
        end
    end
    while #self.hand < self.handSize do
        if #self.deck == 0 then self:Shuffle() end
        table.insert(self.hand, table.remove(self.deck))
    end
end

-- --- What happens ---

-- Plays a card on an enemy, by their numbers, and returns the moves: first that of the card, then the answer of an enemy, if any still
-- stands. Each is {by = , skill = , at = , hits = {{at = , damage = , isCritical = , falls = }}}. There are none if this card or enemy is
-- gone by now.
function Fight:Play(number, target)
    local at, place = self.fighters[target], nil
    for i, card in ipairs(self.hand) do
        if card.number == number then place = i end
    end
    if not place or not at or at.force == 1 or at.life == 0 then return {} end
    local card = table.remove(self.hand, place)
    local moves = {self:Act(card.by, card.skill, at)}
    local mine, theirs = self:Standing(1), self:Standing(2)
    if #theirs > 0 then
        local by = theirs[self:Roll(#theirs)]
        table.insert(moves, self:Act(by, by.skills[self:Roll(#by.skills)], mine[self:Roll(#mine)]))
    end
    for force = 1, 2 do
        if #self:Standing(force) == 0 then self.winner = 3 - force end
    end
    if not self.winner then self:Draw() end
    return moves
end

function Fight:Act(by, name, at)
    local skill, move = Fight.Skills[name], {by = by, skill = name, at = at, hits = {}}
    for _, hit in ipairs(skill.hitsAll and self:Standing(at.force) or {at}) do
        local isCritical = self:Roll(8) == 1
        local part = (90 + self:Roll(21)) / 100 * (0.9 + 0.1 * by.level) * (isCritical and 1.5 or 1)
        if skill.isNear then
            for _, fighter in ipairs {by, hit} do part = part * (fighter.place % 2 == 0 and 0.8 or 1) end
        end
        local damage = math.floor(skill.power * part)
        hit.life = math.max(hit.life - damage, 0)
        table.insert(move.hits, {at = hit, damage = damage, isCritical = isCritical, falls = hit.life == 0})
    end
    return move
end

return Fight
