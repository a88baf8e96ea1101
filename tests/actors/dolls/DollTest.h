#pragma once

#include "client/actors/VantorActorCtrl.h"
#include "client/actors/dolls/DollControl.h"
#include "client/assets/pools/PoolModule.h"
#include "engine/object/Layers.h"
#include "tests/Print.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Models of heroes and eggs in packs of their own, the material for pictures of them, and death effects. Frames last 1/8 s.
class DollTest : public GameWithPacks {
protected:
    DollTest();

    // Makes a doll for a scene or a screen, whose callback adds it to Told.
    DollControl* Add(const std::string& model, DollTypeEnum type = DollTypeEnum::Monster, bool isUIShow = false,
                     Transform* parent = nullptr, bool withAgent = false);
    int InUse(const std::string& model);  // how many copies of the model are out of its pool
    static int Count(const char* name);   // how many active objects have this name

    PoolModule& Pools = PoolModule::Instance();
    std::vector<Ref<DollControl>> Told;  // dolls whose callback has run
};
