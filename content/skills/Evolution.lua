-- A monster becomes what it can be.
return Object "Evolution" {
    VantorCmtTimeLineCtrl {Length = 75},
    Object "Song" {VantorCmtAudio {Audio = "se/Song", End = 2.4}},
    Object "Stars" {VantorCmtEffectOnNode {Prefab = "effects/Singing", EffectNode = "BODY", End = 2.4, DelayReleaseTime = 1.5}},
    Object "Delight" {VantorCmtEffectOnNode {Prefab = "effects/Delight", EffectNode = "BODY", Start = 2.2, End = 2.4, DelayReleaseTime = 1.5}},
}
