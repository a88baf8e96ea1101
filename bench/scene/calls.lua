-- Measures how many nanoseconds a script's calls into native code take. love/calls.lua does the same in LÖVE.
local N = 1000000
local function time(name, f)
    f(1000)
    local best = 1e9
    for _ = 1, 7 do local a = os.clock(); f(N); best = math.min(best, os.clock() - a) end
    Debug.Log(string.format('%-34s %6.1f ns', name, best / N * 1e9))
end
local object = SceneObject.Find('Camera')
local transform, camera = object.Transform, object:GetComponent(Camera)
local curve = Curve({})  -- without keys, Evaluate has nothing to do
local v = Vector3(1, 2, 3)
time('empty loop', function(n) local s = 0 for i = 1, n do s = s + i end return s end)
time('method that returns a number', function(n) local s = 0 for i = 1, n do s = s + curve:Evaluate(i) end return s end)
time('property that is a number', function(n) local s = 0 for i = 1, n do s = s + camera.Depth end return s end)
time('number written', function(n) for i = 1, n do camera.Depth = i end end)
time('point through a matrix', function(n) local p for i = 1, n do p = transform:TransformPoint(v) end return p end)
time('position read', function(n) local p for i = 1, n do p = transform.LocalPosition end return p end)
-- LÖVE returns numbers and no vector. So these two take only the numbers, and keep no vector.
time('point through a matrix, numbers', function(n)
    local x, y
    for i = 1, n do local p = transform:TransformPoint(v) x, y = p.x, p.y end
    return x
end)
time('position read, numbers', function(n)
    local x, y
    for i = 1, n do local p = transform.LocalPosition x, y = p.x, p.y end
    return x
end)
time('position written', function(n) for i = 1, n do transform.LocalPosition = v end end)
time('position written, new vector each', function(n) for i = 1, n do transform.LocalPosition = Vector3(i, 2, 3) end end)
