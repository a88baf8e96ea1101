#pragma once

#include "engine/script/Callback.h"

#include <string>

class VantorActorCtrl;

// Brings characters into the scene, out of the pools of their templates. They look in a horizontal direction, and have a scale in percent.
class ActorSpawner {
public:
    using Spawned = Callback<void(VantorActorCtrl*)>;

    // Makes a character at once: the template's pack has to be loaded. Returns nothing, and logs an error, when there is no such template.
    static VantorActorCtrl* LoadPrefabSyncAndCreateActorCtrl(int formationId, int forceId, float x, float y, float z, float directionX,
                                                             float directionZ, const std::string& name, int scalePercent);
    // Makes a character as soon as its template is loaded. ResourceManager::CloseCallBack takes the number that this returns, and
    // cancels the callback. The template has to be released by ResourceManager::ReleaseResource.
    static int LoadPrefabAsyncAndCreateActorCtrl(int formationId, int forceId, float x, float y, float z, float directionX,
                                                 float directionZ, const std::string& name, int scalePercent, const Spawned& callback);
};
