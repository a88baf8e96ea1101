-- The second half of an evolution: the new monster stops glowing, and the scene is seen again.
return Object "Evolved" {
    VantorCmtTimeLineCtrl {Length = 60},
    Object "Dark" {VantorCmtHideScene {End = 1.1}},
    Object "Others" {VantorCmtHidePelokins {HideType = "SELF_OTHER", End = 1.1}},
    Object "Flash" {VantorCmtUIEffect {Prefab = "effects/Flash", End = 0.6}},
    Object "With him" {VantorCmtCameraFollow {End = 2}},
    Object "Round him" {VantorCmtCameraRotate {
        RotateType = "ROTATE_BY", m_kRotate = {0, -35, 0}, m_eRotationAxis = "Self", m_eEffectNode = "BODY", Start = 0.1, End = 1.9, FirstTime = 1, ThirdTime = 0.6,
    }},
    Object "Burst" {VantorCmtAudio {Audio = "se/Hatch", End = 0.5}},
    Object "Light" {VantorCmtEvolutionMaterial {ShaderProperty = "_Progress", StartValue = 1, FirstTime = 0.15, End = 1.1}},
    Object "Delight" {VantorCmtEffectOnNode {Prefab = "effects/Delight", EffectNode = "BODY", Start = 0.05, End = 0.25, DelayReleaseTime = 1.3}},
}
