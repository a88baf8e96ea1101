-- A drag turns a thing, a tap is told. The trigger stands on the thing itself, beside a collider, or on a picture of it.
local DegreesPerScreen = 720  -- for a finger that goes from one side to the other

return function(trigger, getThing, onTapped)
    local held
    trigger.TimeDelay = math.huge  -- however long it is held, it is a tap or a drag
    trigger.OnPress:Add(onTapped)
    trigger.OnUp:Add(function() held = false end)
    trigger.OnDown:Add(function()
        held = true
        StartCoroutine(function()
            local last = Input.PointerPosition
            while held do
                local now = Input.PointerPosition
                getThing():Rotate(Vector3(0, (last.x - now.x) * DegreesPerScreen / Camera.Main.PixelWidth, 0))
                last = now
                Yield()
            end
        end)
    end)
end
