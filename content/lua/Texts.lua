-- Texts of the tables StringConfig_Interface and so on, in the player's language. Texts that scripts choose have names here;
-- those that other tables refer to are known by their numbers. Further arguments take the places of {0}, {1} and so on:
--     Texts.Interface('LetterFrom', sender)
--     Texts.Unit(kind.title)
local names = {
    Hint = {NotLetIn = 38, BadRoleName = 42},
    Interface = {
        Everyone = 102, FindNumber = 124, LetterFrom = 127, Pause = 131, GoOn = 132, ThankYou = 133, OnceMore = 134, Dive = 151, ComeUp = 152,
        Victory = 172, Defeat = 173, HasEvolved = 174,
    },
    Dialogue = {
        FreshFruit = 11, FreeFruit = 12, GuildMeetsHere = 21, GoInToGuild = 22, WhoseEgg = 31, StoneEgg = 32, Hello = 41, KnowsAStory = 51,
    },
    Item = {}, Skill = {}, Unit = {},
}

local Texts = {}
for name, ids in pairs(names) do
    local kind = TextType[name:upper()]
    Texts[name] = function(text, ...)
        local id = ids[text] or tonumber(text) or error(('Texts.lua has no name %s for a text of StringConfig_%s'):format(tostring(text), name), 2)
        if select('#', ...) == 0 then return LanguageService.Instance:GetFromFile(kind, id) end
        return LanguageService.Instance:GetFromFileWithParam(kind, id, ...)
    end
end
return Texts
