-- The attacker runs up to the target, hits it, and runs back.
return Object "Strike" {
    VantorCmtTimeLineCtrl {Length = 54},
    Object "Turn" {VantorCmtTurnTo {End = 1.8, FirstTime = 0.12, ThirdTime = 0.15}},
    Object "Run" {VantorCmtAnimation {m_Anim = "WALK", End = 0.55}},
    Object "Dust" {VantorCmtEffectOnNode {Prefab = "effects/Dust", Start = 0.1, End = 0.6, DelayReleaseTime = 0.4}},
    Object "Way" {VantorCmtMove {OffsetPos = {0, 0, 1.42}, Start = 0.1, End = 0.6, Acceleration = 1.2}},
    Object "Attack" {VantorCmtAnimation {m_Anim = "ATTACK", Start = 0.5, End = 1.2}},
    Object "Blow" {VantorCmtAudio {Audio = "se/Blow", PosType = "TARGET", Start = 0.85, End = 1}},
    Object "Stars" {VantorCmtEffectOnNode {
        Prefab = "effects/Hit", EffectTarget = "TARGET", EffectNode = "BODY", Start = 0.85, End = 1.35, DelayReleaseTime = 0.3,
    }},
    Object "Alone" {VantorCmtHidePelokins {HideType = "SELF_OTHER", End = 1.25}},
    Object "Target alone" {VantorCmtHidePelokins {HideType = "TARGET_OTHER", End = 1.25}},
    -- Brings the camera back from close by. This is only seen once the clip "Beside him" has ended.
    Object "Back" {VantorCmtCameraNearFar {Distance = 3.5, OffsetY = 0.2, End = 1.8, FirstTime = 0.1, ThirdTime = 0.5}},
    Object "Beside him" {VantorCmtCameraAnim {m_kAnimClip = "skills/Chase", End = 1.25, ThirdTime = 0.49}},
    Object "Quake" {VantorCmtCameraShake {Amplitude = -0.09, Frequency = 9, Acceleration = 0.3, Start = 0.85, End = 1.15}},
    Object "Run back" {VantorCmtAnimation {m_Anim = "WALK", Start = 1.2, End = 1.65, FadeToNone = true}},
    Object "Way back" {VantorCmtReturn {Start = 1.2, End = 1.65}},
}
