#pragma once

#include "engine/script/Callback.h"

#include <string>

class VantorActorCtrl;

// Brings characters into the scene, out of the pool of their template. They look into a direction on the ground, and have
// that many percent of their size.
class ActorSpawner {
public:
    using Spawned = Callback<void(VantorActorCtrl*)>;

    // Out of a loaded pack. None when there is no such template, which is logged.
    static VantorActorCtrl* LoadPrefabSyncAndCreateActorCtrl(int formationId, int forceId, float x, float y, float z, float directionX,
                                                             float directionZ, const std::string& name, int scalePercent);
    // The template is to be released like all that ResourceManager loads, and the number returned calls this off there.
    static int LoadPrefabAsyncAndCreateActorCtrl(int formationId, int forceId, float x, float y, float z, float directionX,
                                                 float directionZ, const std::string& name, int scalePercent, const Spawned& callback);
};
