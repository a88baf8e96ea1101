-- Buttons that show one unit after another in the adventure level. Their functions are in lua/Places/Demos.lua.
local Demo = require "parts/Demo"

return {
    Object "Eye" {Demo.Eye {Background = "#9fd4e8"}},
    Object "DemoAdventure" {AdventureSceneTest},
}
