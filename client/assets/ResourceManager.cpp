#include "client/assets/ResourceManager.h"

#include "client/framework/DebugLog.h"
#include "engine/base/Text.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Pack.h"

void ResourceManager::LoadPrefabAsync(std::string_view name, const Callback<void(Object*)>& callback) {
    for (Pack* const pack : Pack::All())
        if (auto* const found = pack->Load<SceneObject>(name))
            return callback(found);
    DebugLog::LogError("[LoadPrefabAsync]no this prefab:" + ToLower(name));
}
