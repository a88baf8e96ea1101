#pragma once

#include "client/config/json/ConfigTable.h"
#include "engine/controls/ImmediateGui.h"
#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

enum class AntiAliasingEnum : std::int32_t { None = 1, _2Samples = 2, _4Samples = 4, _8Samples = 8 };

// For developers: plays one stage of a dialogue as soon as the scripts are there, and again with each character of a table that its
// buttons lead to. What the values mean is up to the scripts' GL_DialogueCtrl.CustomPlayStage, which gets them all.
class DialogueSceneTest final : public Behaviour, public ImmediateGuiHook {
public:
    int DialogueID = 0;
    bool TamerMode = false;          // characters of the table normal/Tamer, not of normal/Unit
    int ActorID = 0, TamerID = 0;    // who plays: TamerID in the TamerMode, else ActorID
    Vector2 ActorPos;
    int ActorScale = 100;
    int ActorIDMin = 101, ActorIDMax = 10000;  // the buttons lead from ActorIDMin to before ActorIDMax
    Vector2 RawImageSize{1200, 1200}, RawImageAnchoredPosition{0, 200};
    float RenderTextureSizeRatio = 1;
    Vector3 ModelPosToCamera{0, -0.86f, 2.65f};
    float ModelRotate = 160;
    AntiAliasingEnum antiAliasing = AntiAliasingEnum::None;
    std::string Config_Type = "main";    // for whoever reads the scene
    std::string language_Type = "cn";

    void OnFrame() override;
    void OnGui(ImmediateGui& gui) override;

private:
    static const Class<DialogueSceneTest> s_Class;

    void ReplayStage();
    int PickUnitId();
    int PickTamerId();
    int LoadUnitCofig(int index);
    bool LoadTamerCofig(int index, int& id);
    void LoadIds(std::string_view table);

    int unitIndex = 0, tamerIndex = 0;  // rows
    std::optional<ConfigTable> idTable;
    bool autoPlayed = false;
};
