#pragma once

#include "client/config/json/ConfigTable.h"
#include "engine/controls/ImmediateGui.h"
#include "engine/object/Behaviour.h"

#include <optional>
#include <string>

template <class T> class Class;

// A test for developers. It calls functions of GL_AdventureLevelCtrl, a global table that scripts need for it: as soon as the scripts have
// started, AdventureEnter(nil, AreaID, CloneID); for the keys 1 to 3 of the number pad, ChangeScene(nil, number); for 4 and 5, Test() and
// Test2(). Its buttons go through the units of the table normal/Unit: with BossShow, they call DebugShowBossShow(ActorID, YOffset,
// NeedMask), else DebugLoadNode(ActorID, ModelMove).
class AdventureSceneTest final : public Behaviour, public ImmediateGuiHook {
public:
    int AreaID = 0, CloneID = 111;             // of the adventure
    int ActorID = 101;                         // the unit that was shown last
    int ActorIDMin = 101, ActorIDMax = 10000;  // the buttons show units with ids from ActorIDMin to ActorIDMax - 1
    int YOffset = 0;
    bool NeedMask = true;
    bool BossShow = false;  // true: the unit enters like a boss; false: it stands in the level
    bool ModelMove = true;
    std::string Config_Type = "main";  // unused: only a note for people who read the scene's file
    std::string language_Type = "cn";  // unused: only a note for people who read the scene's file

    void OnFrame() override;
    void OnGui(ImmediateGui& gui) override;

private:
    static const Class<AdventureSceneTest> s_Class;

    void ShowActor();
    void PickActorId();
    bool LoadUnits();

    int m_UnitRowIndex = 0;
    int m_PickedRow = 0;  // the table's row with the unit that was shown last
    std::optional<ConfigTable> m_UnitTable;
    bool m_Entered = false;
};
