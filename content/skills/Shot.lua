-- The attacker gathers strength, whirls round, and throws a comet at the target.
return Object "Shot" {
    VantorCmtTimeLineCtrl {Length = 60},
    Object "Silence" {VantorCmtPauseAnimation {End = 0.35}},
    Object "Sparks" {VantorCmtEffectOnNode {Prefab = "effects/Gather", End = 0.5, DelayReleaseTime = 0.6}},
    Object "Whirl" {VantorCmtRotate {RotateSpeed = 120, Acceleration = 2400, Start = 0.35, End = 0.85}},  -- once round
    Object "Aim" {VantorCmtTurnTo {Start = 0.85, End = 1.9, FirstTime = 0.1, ThirdTime = 0.2}},
    Object "Throw" {VantorCmtAnimation {m_Anim = "ATTACK", Start = 0.7, End = 1.5}},
    Object "Alone" {VantorCmtHidePelokins {HideType = "SELF_OTHER", End = 2}},
    Object "Target alone" {VantorCmtHidePelokins {HideType = "TARGET_OTHER", End = 2}},
    Object "Pursuit" {VantorCmtCameraAnim {m_kAnimClip = "skills/Pursuit", End = 2, FirstTime = 1.1, ThirdTime = 0.35}},
    Object "Quake" {VantorCmtCameraShake {Amplitude = -0.06, Frequency = 9, Acceleration = 0.2, Start = 1.45, End = 1.75}},
    Object "Whistle" {VantorCmtAudio {Audio = "se/Shot", Start = 1.1, End = 1.2}},
    Object "Comet" {VantorCmtTrack {
        Prefab = "effects/Comet", SelfNode = "HEAD", TargetNode = "BODY", Start = 1.1, End = 1.45, DelayReleaseTime = 0.5, Acceleration = 1.2,
    }},
    Object "Blow" {VantorCmtAudio {Audio = "se/Blow", PosType = "TARGET", Start = 1.45, End = 1.55}},
    Object "Stars" {VantorCmtEffectOnNode {
        Prefab = "effects/Hit", EffectTarget = "TARGET", EffectNode = "BODY", Start = 1.45, End = 1.95, DelayReleaseTime = 0.3,
    }},
}
