-- The cards that the player holds.
local Hand = {}

local hand, chosen

local function write(button, text) button:Find('Caption'):GetComponent(Text).Text = text end

function Hand.Begin(panel)
    hand = panel.Transform:Find('Hand')
    for i = 0, hand.ChildCount - 1 do
        panel:GetComponent(VantorFramework.LuaBehaviour):AddClick(hand:Child(i).SceneObject, function() chosen = i + 1 end)
    end
end

-- The player may play one now. play gets the numbers of a card and of its target.
function Hand.Offer(fight, play)
    chosen = nil
    for i, card in ipairs(fight.hand) do write(hand:Child(i - 1), card.by.traits.name .. ': ' .. card.skill) end
    hand.SceneObject:SetActive(true)
    StartCoroutine(function()
        Yield(function() return chosen or not hand end)
        if hand then play(fight.hand[chosen].number, fight:Standing(2)[1].number) end
    end)
end

function Hand.Close() hand.SceneObject:SetActive(false) end

function Hand.End() hand = nil end

return Hand
