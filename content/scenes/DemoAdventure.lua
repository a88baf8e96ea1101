-- Buttons that show the characters of the table normal/Unit in the adventure level, one after another. Their functions
-- are in lua/Places/Demos.lua.
local Demo = require "parts/Demo"

return {
    Object "Eye" {Demo.Eye {Background = "#9fd4e8"}},
    Object "DemoAdventure" {AdventureSceneTest},
}
