-- One monster sings for another, again and again until a script calls StopLoop. Then the other one is delighted.
return Object "Serenade" {
    VantorCmtTimeLineCtrl {Length = 180, IsLoop = true, LoopStart = 15, LoopEnd = 111, CtrlBgmVolume = true},
    Object "Call" {VantorCmtAudio {Audio = "se/SproutlingCall", End = 0.4}},
    Object "Song" {VantorCmtAudio {Audio = "se/Song", IsLoop = true, Start = 0.5, End = 4}},
    Object "Stars" {VantorCmtEffectOnNode {
        Prefab = "effects/Singing", EffectNode = "BODY", IsFollow = true, Start = 0.5, End = 4, DelayReleaseTime = 1.5,
    }},
    Object "Answer" {VantorCmtAudio {Audio = "se/PebbletCall", PosType = "TARGET", Start = 4.2, End = 5}},
    Object "Delight" {VantorCmtEffectOnNode {
        Prefab = "effects/Delight", EffectTarget = "TARGET", EffectNode = "BODY", Start = 4.2, End = 6, DelayReleaseTime = 0.5,
    }},
}
