-- Tells in the log where scripts spend their time. LuaManager starts and stops it.
local Profiler = {}

function Profiler:start() ScriptProfiler.Start() end

function Profiler:stop() print('Where the scripts spent their time:\n' .. ScriptProfiler.Stop()) end

return Profiler
