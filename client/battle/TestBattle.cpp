/*
 * Registers the settings of a test battle by name, one name for each member. There is no logic
 * here: a setting keeps its default from the header until something sets it. Whoever looks a
 * setting up goes by the registered string, so that has to stay the same even if the C++ member is
 * renamed.
 */
#include "client/battle/TestBattle.h"

#include "client/battle/overlay/HpBarFollow3DGameObject.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

const Class<TestBattle> TestBattle::s_Class("TestBattle", [](Builder<TestBattle>& c) {
    c.Base<Behaviour>();
    c.Field("ShowGroup1", &TestBattle::ShowGroup1);
    c.Field("ShowDeck1", &TestBattle::ShowDeck1);
    c.Field("ShowGroup2", &TestBattle::ShowGroup2);
    c.Field("ShowDeck2", &TestBattle::ShowDeck2);
    c.Field("SelfTamerID", &TestBattle::SelfTamerID);
    // Starts with the numbers 1 to 8, and SelfDeckLevelList with eight times 1. Nothing in this
    // class keeps the two lists equally long when one is changed.
    c.Field("SelfDeckList", &TestBattle::SelfDeckList);
    c.Field("SelfDeckLevelList", &TestBattle::SelfDeckLevelList);
    // Of the four numbers on this side, only the first starts as 101 and the others as 0, while
    // all four levels start at 1.
    c.Field("SelfPelokinId1", &TestBattle::SelfPelokinId1);
    c.Field("SelfPelokinLv1", &TestBattle::SelfPelokinLv1);
    c.Field("SelfPelokinId2", &TestBattle::SelfPelokinId2);
    c.Field("SelfPelokinLv2", &TestBattle::SelfPelokinLv2);
    c.Field("SelfPelokinId3", &TestBattle::SelfPelokinId3);
    c.Field("SelfPelokinLv3", &TestBattle::SelfPelokinLv3);
    c.Field("SelfPelokinId4", &TestBattle::SelfPelokinId4);
    c.Field("SelfPelokinLv4", &TestBattle::SelfPelokinLv4);
    // The other side has the same four pairs with the same defaults, but no deck lists.
    c.Field("EnemyTamerID", &TestBattle::EnemyTamerID);
    c.Field("EnemyPelokinId1", &TestBattle::EnemyPelokinId1);
    c.Field("EnemyPelokinLv1", &TestBattle::EnemyPelokinLv1);
    c.Field("EnemyPelokinId2", &TestBattle::EnemyPelokinId2);
    c.Field("EnemyPelokinLv2", &TestBattle::EnemyPelokinLv2);
    c.Field("EnemyPelokinId3", &TestBattle::EnemyPelokinId3);
    c.Field("EnemyPelokinLv3", &TestBattle::EnemyPelokinLv3);
    c.Field("EnemyPelokinId4", &TestBattle::EnemyPelokinId4);
    c.Field("EnemyPelokinLv4", &TestBattle::EnemyPelokinLv4);
    c.Field("NormalSkill", &TestBattle::NormalSkill);
    c.Field("SuperSkill", &TestBattle::SuperSkill);
    c.Field("MoreHP", &TestBattle::MoreHP);
    c.Field("Config_Type", &TestBattle::Config_Type);
    c.Field("language_Type", &TestBattle::language_Type);
    c.Field("ShowUI", &TestBattle::ShowUI);
    c.Field("ShowHP", &TestBattle::ShowHP);
    c.Field("Canvas", &TestBattle::Canvas);
    // A list that starts empty, unlike the single references Canvas and HPPanel around it.
    c.Field("HPS", &TestBattle::HPS);
    c.Field("HPPanel", &TestBattle::HPPanel);
});
