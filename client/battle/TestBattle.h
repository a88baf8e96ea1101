#pragma once

#include "engine/object/Behaviour.h"

#include <string>
#include <vector>

class HpBarFollow3DGameObject;
template <class T> class Class;

// The settings of a test battle, such as who fights. Native code doesn't use them: scripts read them and give them their meaning.
class TestBattle final : public Behaviour {
public:
    // Whether monsters and cards are seen: 1 is the player's side, 2 the other one.
    bool ShowGroup1 = false, ShowDeck1 = false;
    bool ShowGroup2 = false, ShowDeck2 = false;

    int SelfTamerID = 0;
    std::vector<int> SelfDeckList{1, 2, 3, 4, 5, 6, 7, 8};
    std::vector<int> SelfDeckLevelList = std::vector(8, 1);
    int SelfPelokinId1 = 101, SelfPelokinLv1 = 1;
    int SelfPelokinId2 = 0, SelfPelokinLv2 = 1;
    int SelfPelokinId3 = 0, SelfPelokinLv3 = 1;
    int SelfPelokinId4 = 0, SelfPelokinLv4 = 1;

    int EnemyTamerID = 0;
    int EnemyPelokinId1 = 101, EnemyPelokinLv1 = 1;
    int EnemyPelokinId2 = 0, EnemyPelokinLv2 = 1;
    int EnemyPelokinId3 = 0, EnemyPelokinLv3 = 1;
    int EnemyPelokinId4 = 0, EnemyPelokinLv4 = 1;

    bool NormalSkill = true, SuperSkill = true;
    int MoreHP = 1;
    std::string Config_Type = "main";
    std::string language_Type = "cn";

    bool ShowUI = false, ShowHP = false;
    Ref<SceneObject> Canvas;
    std::vector<Ref<HpBarFollow3DGameObject>> HPS;
    Ref<SceneObject> HPPanel;

private:
    static const Class<TestBattle> s_Class;
};
