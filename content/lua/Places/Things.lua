-- Animates things of a scene. On screens, Motiva.uTweenScale does the same.
local Things = {}

-- Lets a thing grow or shrink from one scale to another.
function Things.Resize(thing, from, to, seconds)
    local start = Clock.Time
    StartCoroutine(function()
        repeat
            local part = math.min((Clock.Time - start) / seconds, 1)
            thing.Transform.LocalScale = Vector3.Lerp(from, to, part)
            Yield()
        until part == 1 or thing:__eq(nil)
    end)
end

return Things
