-- The light, the camera and the root of the texts of a fight. They stay when a skill hides the place of the fight, which is another scene.

-- A view for the BattleCamera, which looks at `place` from a `distance`: along z, but `yaw` degrees clockwise and `pitch` degrees down.
local function view(name, place, pitch, yaw, distance)
    return Object(name) {
        LocalPosition = place, LocalRotation = {pitch, yaw, 0}, CamCfg {offset_config = {0, 0, distance}, vectorSmooth = 0.5, rotationSmooth = 0.5},
    }
end

return {
    Object "Day" {EnvLightingUpdater {AmbientColor = "#767a80", ResetWhenDisable = true}},
    Object "Sun" {LocalRotation = {48, -35, 0}, Light {Color = "#fff0cf", Intensity = 0.72}},
    Object "Texts" {TextHPValueCtrl {
        m_kTextDamage = "battle/TextDamage", m_kTextCritical = "battle/TextCritical", m_kTextRecover = "battle/TextRecover",
        m_kTextSkillDescribe = "battle/TextWords", m_kTextAbsorb = "battle/TextWords", m_kTextBuffBenefit = "battle/TextWords",
        m_kTextBuffHarmful = "battle/TextWords", m_kImgDefense = "battle/TextDamage", m_kImageBuffIcon = "battle/TextDamage",
        m_damageOffset = {0, 0.5, 0},
    }},
    Object "BattleCamera" {
        Object "CameraNode" {Object "Camera" {
            LocalPosition = {0, 5.5, -13}, LocalRotation = {19, 0, 0},
            -- Leaves the layers UI and UI2 to the user interface's own camera.
            Camera {IsMain = true, Near = 0.3, FieldOfView = 38, CullingMask = 2^32 - 1 - 2^5 - 2^8, Clearing = "Color", Background = "#000000"},
            BattleCamera {
                PelokinDefaultOffset_ = {vectorOffset = {0, 0, 7}, rotationOffset = {14, 212, 0}, vectorSmooth = 0.5, rotationSmooth = 0.4},
                PelokinEvolutionOffset_ = {vectorOffset = {0, 0, 6}, rotationOffset = {10, 195, 0}, vectorSmooth = 0.5, rotationSmooth = 0.4},
                PlayerTargetOffset = {0, 0.7, 0},
            },
            TouchCamera {DistanceMin = 8, DistanceMax = 18},
            -- A black wall that skills can show: the place goes dark behind it, while monsters and effects are seen in front.
            Object "BlackCamera" {Object "Screen_Black" {Object "Plane001" {
                Layer = "Character", LocalPosition = {0, 0, 0.5}, LocalScale = 3, MeshFilter {Shape = "Quad"}, MeshRenderer {SharedMaterials = {"Black"}},
            }}},
        }},
        Object "Force1" {
            view("Node1_EnemyFront", {2.6, 0.8, 0}, 11, 72, 8), view("Node2_Default", {0, 0.1, 0}, 17, 0, 11.8),
            view("Node3_SelfRangeAttack", {-1.6, 0.6, 0}, 17, -32, 11), view("Node4_WinSelfFront", {-2.6, 0.8, 0}, 11, -72, 8),
            view("Node5_BattleTactics", {0, 0.2, 0}, 44, 0, 16),
        },
    },
}
