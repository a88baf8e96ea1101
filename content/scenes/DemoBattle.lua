-- A battle to try out. The component TestBattle says who fights whom. The table DemoBattle in lua/Places/Demos.lua, which belongs to the
-- object of that name, begins the battle.
local Demo = require "parts/Demo"

return {
    Object "Eye" {Demo.Eye {Background = "#9fd4e8"}},
    Object "DemoBattle" {
        VantorFramework.LuaBehaviour,
        TestBattle {
            SelfPelokinId1 = 101, SelfPelokinLv1 = 3, SelfPelokinId2 = 102, SelfPelokinLv2 = 2, SelfPelokinId3 = 101, SelfPelokinId4 = 102,
            EnemyPelokinId1 = 102, EnemyPelokinLv1 = 2, EnemyPelokinId2 = 101, EnemyPelokinId3 = 102, EnemyPelokinId4 = 101,
            SelfDeckList = {1, 2, 3, 1, 2, 3, 1, 2}, MoreHP = 2,
        },
    },
}
