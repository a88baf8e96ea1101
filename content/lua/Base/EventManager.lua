-- Events for all scripts, by name. The client raises some of them by OnGlobalEvent, and scripts the others.
EventManager = {events = {}}

-- The callback gets what comes with the event. Returns the listener, which Forget needs.
function EventManager.Listen(name, callback)
    local event = EventManager.events[name] or Event.New(name)
    EventManager.events[name] = event
    return event:Add(callback)
end

function EventManager.Forget(name, listener) EventManager.events[name]:RemoveListener(listener) end

function EventManager.OnGlobalEvent(name, ...)
    local event = EventManager.events[name]
    if event then event(...) end
end

EventManager.Listen('OnCallUIPrivacyFunction', UICtrlManager.OnPrivacyLink)
