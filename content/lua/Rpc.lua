-- Calls between the scripts here and those of the server. Each is a JSON array: the function's name, then what it gets.
--
--     function Rpc.functions.Greet(name) print('The server greets ' .. name .. '.') end
--     Rpc.Call('Greet', 'Ada')
local json = require 'cjson'
Rpc = {functions = {}}  -- what the server may call, by name

-- Calls a function of the server's scripts. Calls arrive once and in order, even if the link is lost meanwhile. If the
-- server has an answer, it calls a function here.
function Rpc.Call(name, ...)
    LuaHelper.GetMe():CallServerScript(json.encode {name, ...})
end

-- Replaces JSON's null by nil, also in nested tables.
local function dropNulls(values)
    for key, value in pairs(values) do
        if value == json.null then values[key] = nil elseif type(value) == 'table' then dropNulls(value) end
    end
end

function Rpc.OnCallScript(bytes)
    local call = json.decode(bytes)
    local count = #call
    dropNulls(call)
    local receive = Rpc.functions[call[1]]
    if not receive then error('The server calls ' .. tostring(call[1]) .. ', which is not among Rpc.functions.') end
    receive(unpack(call, 2, count))
end
