-- Lists of functions that run when something happens, and the beats: what scripts do in each frame.
--
--     UpdateBeat:Add(self.OnUpdate, self)
--     UpdateBeat:Remove(self.OnUpdate, self)

local ipairs, setmetatable = ipairs, setmetatable

Event = {}
local methods = { __index = Event }

function Event.New(name) return setmetatable({ name = name, listeners = {} }, methods) end

-- Never changed in place: a run goes through the list that it began with.
local function copy(list)
    local new = {}
    for i, entry in ipairs(list) do new[i] = entry end
    return new
end

-- With an owner, it is passed first. Returns what RemoveListener takes.
function Event:Add(callback, owner)
    assert(callback, 'an event needs a function')
    local entry = { callback = callback, owner = owner }
    self.listeners = copy(self.listeners)
    self.listeners[#self.listeners + 1] = entry
    return entry
end

-- The last equal one; nothing happens when there is none.
function Event:Remove(callback, owner)
    for i = #self.listeners, 1, -1 do
        local entry = self.listeners[i]
        if entry.callback == callback and entry.owner == owner then return self:RemoveListener(entry) end
    end
end

-- A listener can be made first and added later, and removed without naming its function again.
function Event:CreateListener(callback, owner) return { callback = callback, owner = owner } end
function Event:AddListener(entry)
    entry.removed = nil
    self.listeners = copy(self.listeners)
    self.listeners[#self.listeners + 1] = entry
end
function Event:RemoveListener(entry)
    for i = #self.listeners, 1, -1 do
        if self.listeners[i] == entry then
            local list = copy(self.listeners)
            table.remove(list, i)
            self.listeners = list
            entry.removed = true
            return
        end
    end
end

function Event:Clear()
    for _, entry in ipairs(self.listeners) do entry.removed = true end
    self.listeners = {}
end
function Event:Count() return #self.listeners end

-- One listener's error is logged and doesn't keep the others from running.
local function report(message) Debug.LogException(tostring(message), debug.traceback()) end
methods.__call = function(self, ...)
    for _, entry in ipairs(self.listeners) do
        if not entry.removed then
            if entry.owner ~= nil then
                xpcall(entry.callback, report, entry.owner, ...)
            else
                xpcall(entry.callback, report, ...)
            end
        end
    end
end

UpdateBeat = Event.New('Update')            -- with the frame's time, scaled and not
LateUpdateBeat = Event.New('LateUpdate')    -- after all updates
FixedUpdateBeat = Event.New('FixedUpdate')  -- with the step's length, in every physics step

-- What native code calls to raise an event.
function RaiserOf(event) return function(...) return event(...) end end
