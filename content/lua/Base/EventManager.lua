-- What the client tells all scripts, by the name of the event.
EventManager = {events = {}}

-- function(...) gets what comes with the event.
function EventManager.Listen(name, callback)
    local event = EventManager.events[name] or Event.New(name)
    EventManager.events[name] = event
    return event:Add(callback)
end

-- With what Listen has returned.
function EventManager.Forget(name, listener) EventManager.events[name]:RemoveListener(listener) end

function EventManager.OnGlobalEvent(name, ...)
    local event = EventManager.events[name]
    if event then event(...) end
end

EventManager.Listen('OnCallUIPrivacyFunction', UICtrlManager.OnPrivacyLink)
