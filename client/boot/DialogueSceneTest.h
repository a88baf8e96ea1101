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

// A test for developers. Plays a dialogue as soon as the scripts have started. Its buttons play the dialogue again, with the same
// character or with the previous or next one of a table. Each play overwrites ActorID and TamerID, and calls a function that scripts need
// for it: GL_DialogueCtrl.CustomPlayStage(DialogueID, ActorID, ActorPos.x, ActorPos.y, ActorScale, TamerID, RawImageSize,
// RawImageAnchoredPosition, RenderTextureSizeRatio, ModelPosToCamera, ModelRotate, antiAliasing).
class DialogueSceneTest final : public Behaviour, public ImmediateGuiHook {
public:
    int DialogueID = 0;
    bool TamerMode = false;        // characters of the table normal/Tamer, not of normal/Unit
    int ActorID = 0, TamerID = 0;  // the character's id, set at each play: TamerID in the TamerMode, else ActorID; the other is 0
    Vector2 ActorPos;
    int ActorScale = 100;
    int ActorIDMin = 101, ActorIDMax = 10000;  // the buttons show characters with ids from ActorIDMin to ActorIDMax - 1
    Vector2 RawImageSize{1200, 1200}, RawImageAnchoredPosition{0, 200};
    float RenderTextureSizeRatio = 1;
    Vector3 ModelPosToCamera{0, -0.86f, 2.65f};
    float ModelRotate = 160;
    AntiAliasingEnum antiAliasing = AntiAliasingEnum::None;
    std::string Config_Type = "main";  // unused: only a note for people who read the scene's file
    std::string language_Type = "cn";  // unused: only a note for people who read the scene's file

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

    int unitIndex = 0, tamerIndex = 0;  // rows of the table
    std::optional<ConfigTable> idTable;
    bool autoPlayed = false;
};
