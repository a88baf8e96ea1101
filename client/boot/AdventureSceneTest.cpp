/*
 * Enters the adventure once the scripts are ready, and turns number pad keys into script calls.
 * The buttons go through ShowActor: PickActorId first turns m_UnitRowIndex into an ActorID, then
 * the script shows that unit. The unit table is read at the first such press and kept.
 */
#include "client/boot/AdventureSceneTest.h"

#include "client/assets/ResourceManager.h"
#include "client/boot/GameManager.h"
#include "client/config/json/JsonManager.h"
#include "client/scripting/Util.h"
#include "engine/input/Keyboard.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <utility>

namespace {

constexpr const char* Scripts = "GL_AdventureLevelCtrl";

}  // namespace

void AdventureSceneTest::OnFrame() {
    // The order of the conditions matters: m_Entered is set only after initialize is true, so the
    // call isn't used up while the scripts are still starting.
    if (GameManager::initialize && !std::exchange(m_Entered, true))
        Util::CallMethod(Scripts, "AdventureEnter", ScriptValue(), AreaID, CloneID);
    int scene = 0;
    for (const KeyCode key : {KeyCode::Keypad1, KeyCode::Keypad2, KeyCode::Keypad3}) {
        ++scene;
        if (Keyboard::WasPressed(key))
            Util::CallMethod(Scripts, "ChangeScene", ScriptValue(), scene);
    }
    if (Keyboard::WasPressed(KeyCode::Keypad4))
        Util::CallMethod(Scripts, "Test");
    if (Keyboard::WasPressed(KeyCode::Keypad5))
        Util::CallMethod(Scripts, "Test2");
}

void AdventureSceneTest::OnGui(ImmediateGui& gui) {
    if (gui.Button({100, 60, 200, 80}, "PlayBossShow"))
        ShowActor();
    if (gui.Button({100, 160, 200, 80}, "Pre")) {
        m_UnitRowIndex = std::max(m_UnitRowIndex - 1, 0);
        ShowActor();
    }
    if (gui.Button({300, 160, 200, 80}, "Next")) {
        // May go past the last row; PickActorId then returns to m_PickedRow.
        ++m_UnitRowIndex;
        ShowActor();
    }
}

void AdventureSceneTest::ShowActor() {
    if (!GameManager::initialize)
        return;
    // Runs for PlayBossShow, too, so the ActorID saved in the scene gives way to the id found from
    // the present row.
    PickActorId();
    if (BossShow)
        Util::CallMethod(Scripts, "DebugShowBossShow", ActorID, YOffset, NeedMask);
    else
        Util::CallMethod(Scripts, "DebugLoadNode", ActorID, ModelMove);
}

// Starting at m_UnitRowIndex, goes forward to a unit with an id of at least ActorIDMin, then back to one below ActorIDMax. At the end of
// the table, nothing changes.
void AdventureSceneTest::PickActorId() {
    const int count = LoadUnits() ? m_UnitTable->Count() : 0;
    const auto idHere = [this] { return m_UnitTable->GetId(m_UnitRowIndex); };
    // With the ids 99, 101, 102 and an ActorIDMin of 101, row 0 becomes row 1, so Pre can't get
    // below the first allowed unit.
    while (m_UnitRowIndex < count && idHere() < ActorIDMin)
        ++m_UnitRowIndex;
    // Also true without a table, as count is 0 then: ActorID keeps its value, and ShowActor still
    // uses it.
    if (m_UnitRowIndex >= count) {
        m_UnitRowIndex = m_PickedRow;
        return;
    }
    // If the last rows have the ids 9999 and 10000, and ActorIDMax is 10000, Next at 9999 goes one
    // row on and comes back here.
    while (m_UnitRowIndex >= 0 && idHere() >= ActorIDMax)
        --m_UnitRowIndex;
    m_PickedRow = m_UnitRowIndex;
    ActorID = idHere();
}

bool AdventureSceneTest::LoadUnits() {
    if (m_UnitTable)
        return true;
    // A missing or empty file leaves m_UnitTable unset, so the next press tries again.
    const auto text = ResourceManager::LoadMultiVersionConfigBytes("normal/Unit");
    if (text && !text->empty())
        m_UnitTable = JsonManager::Parse2Table(*text);
    return m_UnitTable.has_value();
}

const Class<AdventureSceneTest> AdventureSceneTest::s_Class("AdventureSceneTest", [](Builder<AdventureSceneTest>& c) {
    c.Base<Behaviour>();
    c.Saved("AreaID", &AdventureSceneTest::AreaID);
    c.Saved("CloneID", &AdventureSceneTest::CloneID);
    c.Saved("ActorID", &AdventureSceneTest::ActorID);
    c.Saved("ActorIDMin", &AdventureSceneTest::ActorIDMin);
    c.Saved("ActorIDMax", &AdventureSceneTest::ActorIDMax);
    c.Saved("YOffset", &AdventureSceneTest::YOffset);
    c.Saved("NeedMask", &AdventureSceneTest::NeedMask);
    c.Saved("BossShow", &AdventureSceneTest::BossShow);
    c.Saved("ModelMove", &AdventureSceneTest::ModelMove);
    c.Saved("Config_Type", &AdventureSceneTest::Config_Type);
    c.Saved("language_Type", &AdventureSceneTest::language_Type);
});
