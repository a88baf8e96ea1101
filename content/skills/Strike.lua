-- One monster hits another.
return Object "Strike" {
    VantorCmtTimeLineCtrl {Length = 30},
    Object "Call" {VantorCmtAudio {Audio = "se/PebbletCall", End = 0.4}},
    Object "Stars" {VantorCmtEffectOnNode {Prefab = "effects/Delight", EffectTarget = "TARGET", EffectNode = "BODY", Start = 0.6, End = 0.8, DelayReleaseTime = 1.2}},
}
