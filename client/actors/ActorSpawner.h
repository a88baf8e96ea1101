#pragma once

#include "engine/script/Callback.h"

#include <string>

class VantorActorCtrl;

// Brings characters into the scene, out of the pools of their templates. The direction in which they look is
// horizontal, and their scale is in percent.
class ActorSpawner {
public:
    using Spawned = Callback<void(VantorActorCtrl*)>;

    // Makes a character at once, from the pool of its template. Its side in a battle is forceId, its place there formationId. If
    // there is no pool yet, logs an error, and makes one: for that, the template's pack has to be loaded. Returns nothing when it
    // isn't, or when there is no such template.
    static VantorActorCtrl* LoadPrefabSyncAndCreateActorCtrl(int formationId, int forceId, float x, float y, float z, float directionX,
                                                             float directionZ, const std::string& name, int scalePercent);
    // Makes a character as soon as its template is loaded. To cancel this, call ResourceManager::CloseCallBack with the returned
    // number: then no character is made, and the callback isn't called. In any case, the template has to be released by
    // ResourceManager::ReleaseResource. If the template's pack can't be opened, the callback gets nothing.
    static int LoadPrefabAsyncAndCreateActorCtrl(int formationId, int forceId, float x, float y, float z, float directionX,
                                                 float directionZ, const std::string& name, int scalePercent, const Spawned& callback);
};
