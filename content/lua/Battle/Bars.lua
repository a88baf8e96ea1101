-- How much life everybody has left, with his name.
local Bars = {}

local fighters, label = {}, nil

local function refresh()
    local lines = {'', ''}
    for _, fighter in ipairs(fighters) do
        lines[fighter.force] = lines[fighter.force] .. ('%s %d   '):format(fighter.traits.name, fighter.life)
    end
    if label then label.Text = table.concat(lines, '\n') end
end

function Bars.Begin(panel) label = panel.Transform:Find('Lives'):GetComponent(Text) end

-- When he comes and when he falls.
function Bars.Add(fighter, actor)
    table.insert(fighters, fighter)
    refresh()
end
function Bars.Remove(fighter) refresh() end

function Bars.Set(fighter, life) refresh() end

-- Before the actors go: bars that still hang on one would come out of the pool with the next.
function Bars.Clear() fighters, label = {}, nil end

return Bars
