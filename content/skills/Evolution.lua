-- A monster turns to light. When this ends, scripts put what it becomes in its place, and play "Evolved".
return Object "Evolution" {
    VantorCmtTimeLineCtrl {Length = 75},
    Object "Dark" {VantorCmtHideScene {FadeTime = 0.4, End = 2.5}},
    Object "Others" {VantorCmtHidePelokins {HideType = "SELF_OTHER", Start = 0.1, End = 2.5}},
    Object "Song" {VantorCmtAudio {Audio = "se/Song", End = 2.5}},
    Object "Light" {VantorCmtEvolutionMaterial {ShaderProperty = "_Progress", EndValue = 1, FirstTime = 0.4, ThirdTime = 0.3, End = 2.5}},
    Object "Charge" {VantorCmtEffectOnNode {Prefab = "effects/Charge", EffectNode = "BODY", IsFollow = true, Start = 0.4, End = 2.5}},
    Object "Zoom" {VantorCmtCameraScale {Fov = 26, FirstMotionDuration = 2, Start = 0.4, End = 2.5}},
}
