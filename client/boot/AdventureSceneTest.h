#pragma once

#include "client/config/json/ConfigTable.h"
#include "engine/controls/ImmediateGui.h"
#include "engine/object/Behaviour.h"

#include <optional>
#include <string>

template <class T> class Class;

// A test for developers. Enters an adventure as soon as the scripts have started. Its buttons show the units of the table normal/Unit,
// one after another. The scripts' GL_AdventureLevelCtrl does the work, also for the keys 1 to 5 of the number pad.
class AdventureSceneTest final : public Behaviour, public ImmediateGuiHook {
public:
    int AreaID = 0, CloneID = 111;             // of the adventure
    int ActorID = 101;                         // the unit that was shown last
    int ActorIDMin = 101, ActorIDMax = 10000;  // the buttons lead from ActorIDMin to before ActorIDMax
    int YOffset = 0;
    bool NeedMask = true;
    bool BossShow = false;  // true: the unit enters like a boss; false: it stands in the level
    bool ModelMove = true;
    std::string Config_Type = "main";  // unused: a note for readers of the scene
    std::string language_Type = "cn";

    void OnFrame() override;
    void OnGui(ImmediateGui& gui) override;

private:
    static const Class<AdventureSceneTest> s_Class;

    void ShowActor();
    void PickActorId();
    bool LoadUnits();

    int m_UnitRowIndex = 0;
    int m_PickedRow = 0;  // the last one where there was a unit to show
    std::optional<ConfigTable> m_UnitTable;
    bool m_Entered = false;
};
