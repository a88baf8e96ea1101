local N = 1000000
local function time(name, f)
    f(1000)
    local best = 1e9
    for _ = 1, 7 do local a = os.clock(); f(N); best = math.min(best, os.clock() - a) end
    print(string.format('%-34s %6.1f ns', name, best / N * 1e9))
end
local t = love.math.newTransform(1, 2, 3)
local world = love.physics.newWorld()
local body = love.physics.newBody(world, 1, 2, 'dynamic')
time('empty loop', function(n) local s = 0 for i = 1, n do s = s + i end return s end)
time('method that returns a number', function(n) local s = 0 for i = 1, n do s = s + body:getAngle() end return s end)
time('number written', function(n) for i = 1, n do body:setAngularDamping(i) end end)
time('point through a matrix', function(n) local x, y for i = 1, n do x, y = t:transformPoint(i, 2) end return x end)
time('position read', function(n) local x, y for i = 1, n do x, y = body:getPosition() end return x end)
time('position written', function(n) for i = 1, n do body:setLinearVelocity(i, 2) end end)
