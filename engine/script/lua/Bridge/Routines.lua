-- Work that spans frames, as coroutines:
--
--     StartCoroutine(function()
--         WaitForSeconds(0.5)
--         Yield(function() return self.loaded end)   -- until that holds
--         WaitForEndOfFrame()
--     end)
--
-- Each wait is a routine of the component that runs the scripts' waits; it goes on when a native one would.

local create, running, status, yield = coroutine.create, coroutine.running, coroutine.status, coroutine.yield
local bridge = RoutineBridge

local waits = setmetatable({}, { __mode = 'k' })    -- by coroutine: the routine that will go on with it
local stopped = setmetatable({}, { __mode = 'k' })
local wrapped = setmetatable({}, { __mode = 'k' })  -- these are run by native code, which does their waits

local function resume(thread, ...)
    waits[thread] = nil
    local ok, message = coroutine.resume(thread, ...)
    if not ok then
        Debug.LogException(message, debug.traceback(thread))
    end
end

local function wait(kind, value)
    local thread = running()
    if not thread then error('only a coroutine can wait', 3) end
    if wrapped[thread] then return yield(bridge, kind, value) end
    if not stopped[thread] then
        waits[thread] = bridge.Wait(kind, value, function() resume(thread) end)
    end
    return yield()
end

-- Runs the function to its first wait before it returns.
function StartCoroutine(work, ...)
    local thread = create(work)
    resume(thread, ...)
    return thread
end

function WaitForSeconds(seconds) wait('seconds', seconds) end
function WaitForFixedUpdate() wait('physics step') end
function WaitForEndOfFrame() wait('frame end') end
-- For the next frame, or until a condition holds, a routine has ended, an operation is done.
function Yield(what)
    if type(what) == 'thread' then
        local other = what
        what = function() return status(other) == 'dead' or stopped[other] == true end
        if what() then return end
    end
    wait('value', what)
end

-- It goes no further than to its next wait.
function StopCoroutine(thread)
    if type(thread) ~= 'thread' then return bridge.Stop(thread) end
    stopped[thread] = true
    if waits[thread] then
        bridge.Stop(waits[thread])
        waits[thread] = nil
    end
end

-- A coroutine as a native routine, for what native code or a component is to run.
function WrapLuaCoroutine(thread)
    if type(thread) == 'function' then thread = create(thread) end
    wrapped[thread] = true
    return bridge.Wrap(function()
        local ok, mark, kind, value = coroutine.resume(thread)
        if not ok then error(mark, 0) end
        if status(thread) == 'dead' or stopped[thread] then return false end
        if mark ~= bridge then return true, 'value', mark end
        return true, kind, value
    end)
end

-- The same under shorter names.
coroutine.start = StartCoroutine
coroutine.stop = StopCoroutine
coroutine.wait = WaitForSeconds
function coroutine.step(frames)
    for _ = 1, frames or 1 do Yield() end
end

function print(...)
    local texts = {}
    for i = 1, select('#', ...) do texts[i] = tostring((select(i, ...))) end
    Debug.Log(table.concat(texts, '\t'))
end

function typeof(class) return class end
