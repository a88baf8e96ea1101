#pragma once

#include "client/assets/pools/GameObjectPool.h"
#include "client/framework/GameModule.h"
#include "engine/base/OrderedMap.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The shared pools of scene objects, by name. Lists and some other parts of the interface have pools of their own.
class PoolModule final : public GameModule, public std::enable_shared_from_this<PoolModule> {
public:
    using Pools = OrderedMap<std::string, std::shared_ptr<GameObjectPool>>;

    static constexpr std::string_view PoolDependentName = "_Pool";  // the referrer for the packs of the pools' templates

    static PoolModule& Instance();

    // Returns the pool of this name, or makes it with the other arguments if there is none. If `original` is null,
    // takes the template of this name from its pack. Null when there is neither a pool nor a template. If an existing
    // pool's template or root was destroyed, it gets the new one.
    std::shared_ptr<GameObjectPool> CreatePool(const std::string& name, SceneObject* original, int preloadCount, bool activateChildren,
                                               SceneObject* root, GameObjectPool::InitializeFunc initialize);
    // Returns a copy from the pool of this name, which is made if there is none. Its PoolCtrl puts the copy back.
    SceneObject* CreateObject(const std::string& name, SceneObject* original, bool activateChildren, Vector3 position,
                              const Quaternion& rotation, SceneObject* root);
    bool CheckPoolExist(std::string_view name) const { return m_kPoolDict.contains(name); }
    const Pools& GetPools() const { return m_kPoolDict; }
    void Clear(bool immediately);
    void Clear(bool immediately, const std::string& name);
    void Release();  // takes back all copies that are in use, except those that were deactivated meanwhile

    // If GCPoolActive is set, removes pools that have no object in use and weren't asked for during the last GCTime seconds.
    void OnUpdate() override;
    void GCNow();
    bool GCPoolActive = false;
    bool GCImmediately = true;
    int GCAbove = 5;        // OnUpdate and GCNow leave at least so many pools
    float GCInterval = 30;  // seconds of game time
    float GCTime = 30;

private:
    void GCIdlePools(float idleSeconds);
    void Remove(const std::string& name);

    Ref<SceneObject> m_kPoolRoot;
    Pools m_kPoolDict;
    float m_fLastGCTime = 0;
    std::vector<std::string> m_kGCNameList;
};
