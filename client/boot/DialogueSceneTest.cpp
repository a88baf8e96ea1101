/*
 * Plays a dialogue stage once the scripts are ready, and again at each press of a button. All of
 * these go through ReplayStage, which searches from the row of the present mode for an id within
 * the limits, stores it in ActorID or TamerID, and hands it to the script with the other settings.
 * The search moves the row index itself, so the next press continues from where it ended.
 */
#include "client/boot/DialogueSceneTest.h"

#include "client/assets/ResourceManager.h"
#include "client/boot/GameManager.h"
#include "client/config/json/JsonManager.h"
#include "client/scripting/Util.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

#include <algorithm>

void DialogueSceneTest::OnFrame() {
    if (!GameManager::initialize || autoPlayed)
        return;
    autoPlayed = true;
    ReplayStage();
}

void DialogueSceneTest::OnGui(ImmediateGui& gui) {
    // A reference, so Pre and Next move the row of the present mode, while the other mode keeps
    // its place.
    int& index = TamerMode ? tamerIndex : unitIndex;
    if (gui.Button({100, 60, 200, 80}, "Reload"))
        ReplayStage();
    if (gui.Button({100, 160, 200, 80}, "Pre")) {
        index = std::max(index - 1, 0);
        ReplayStage();
    }
    if (gui.Button({300, 160, 200, 80}, "Next")) {
        ++index;
        ReplayStage();
    }
}

void DialogueSceneTest::ReplayStage() {
    // The buttons can be pressed before the scripts have started.
    if (!GameManager::initialize)
        return;
    TamerID = TamerMode ? PickTamerId() : 0;
    ActorID = TamerMode ? 0 : PickUnitId();
    Util::CallMethod("GL_DialogueCtrl", "CustomPlayStage", DialogueID, ActorID, ActorPos.x, ActorPos.y, ActorScale, TamerID, RawImageSize,
                     RawImageAnchoredPosition, RenderTextureSizeRatio, ModelPosToCamera, ModelRotate, antiAliasing);
}

// Starting at the present row, PickUnitId and PickTamerId go forward to an id of at least ActorIDMin, then back to one below ActorIDMax.
int DialogueSceneTest::PickUnitId() {
    // Has to come before the loop: this call also loads idTable, whose count the loop needs.
    int id = LoadUnitCofig(unitIndex);
    while (id < ActorIDMin) {
        if (++unitIndex >= (idTable ? idTable->Count() : 0)) {
            // Otherwise the last id read, which is below ActorIDMin, would be returned. Without a
            // table the count is 0, so the search ends here at once.
            id = 0;
            break;
        }
        id = LoadUnitCofig(unitIndex);
    }
    // With 9999 in row 4, 10000 in row 5 and an ActorIDMax of 10000, Next at row 4 reads 10000,
    // steps back and plays 9999 again.
    while (id >= ActorIDMax && unitIndex >= 0)
        id = LoadUnitCofig(--unitIndex);
    return id;
}

int DialogueSceneTest::PickTamerId() {
    int id = 0;
    LoadTamerCofig(tamerIndex, id);
    // The condition does the work: it moves on and reads until an id is large enough or a read
    // fails. After a failure id is 0, so the loop below doesn't run with a positive ActorIDMax.
    while (id < ActorIDMin && LoadTamerCofig(++tamerIndex, id)) {
    }
    while (id >= ActorIDMax && tamerIndex >= 0 && LoadTamerCofig(--tamerIndex, id)) {
    }
    return id;
}

int DialogueSceneTest::LoadUnitCofig(int index) {
    LoadIds("normal/Unit");
    return idTable ? idTable->GetId(index) : 0;
}

bool DialogueSceneTest::LoadTamerCofig(int index, int& id) {
    LoadIds("normal/Tamer");
    // Cleared first, so that a failed read can't leave the id of the row before in PickTamerId.
    id = 0;
    if (!idTable)
        return false;
    if (index >= idTable->Count()) {
        // Also logged when the search for an id of at least ActorIDMin runs off the end of the
        // table.
        Log::Error(Format("LoadTamerCofig Error:_index {0} out of range({1})!", index, idTable->Count()));
        return false;
    }
    id = idTable->GetId(index);
    return true;
}

void DialogueSceneTest::LoadIds(std::string_view table) {
    if (idTable)
        return;
    // A missing or empty file leaves idTable unset, so the next call tries again.
    const auto text = ResourceManager::LoadMultiVersionConfigBytes(table);
    if (text && !text->empty())
        idTable = JsonManager::Parse2Table(*text);
}

static const Class<AntiAliasingEnum> s_AntiAliasing("AntiAliasingEnum");

const Class<DialogueSceneTest> DialogueSceneTest::s_Class("DialogueSceneTest", [](Builder<DialogueSceneTest>& c) {
    c.Base<Behaviour>();
    c.Saved("DialogueID", &DialogueSceneTest::DialogueID);
    c.Saved("TamerMode", &DialogueSceneTest::TamerMode);
    // ActorID and TamerID are saved, but ReplayStage overwrites both before it passes them on.
    c.Saved("ActorID", &DialogueSceneTest::ActorID);
    c.Saved("TamerID", &DialogueSceneTest::TamerID);
    c.Saved("ActorPos", &DialogueSceneTest::ActorPos);
    c.Saved("ActorScale", &DialogueSceneTest::ActorScale);
    c.Saved("ActorIDMin", &DialogueSceneTest::ActorIDMin);
    c.Saved("ActorIDMax", &DialogueSceneTest::ActorIDMax);
    c.Saved("RawImageSize", &DialogueSceneTest::RawImageSize);
    c.Saved("RawImageAnchoredPosition", &DialogueSceneTest::RawImageAnchoredPosition);
    c.Saved("RenderTextureSizeRatio", &DialogueSceneTest::RenderTextureSizeRatio);
    c.Saved("ModelPosToCamera", &DialogueSceneTest::ModelPosToCamera);
    c.Saved("ModelRotate", &DialogueSceneTest::ModelRotate);
    c.Saved("antiAliasing", &DialogueSceneTest::antiAliasing);
    c.Saved("Config_Type", &DialogueSceneTest::Config_Type);
    c.Saved("language_Type", &DialogueSceneTest::language_Type);
});
