#pragma once

#include "client/assets/CallbackChain.h"
#include "engine/base/OrderedMap.h"
#include "engine/object/Class.h"
#include "engine/object/Ref.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class AssetLoad;
class Pack;

// How long a loaded pack stays.
enum class LoadedABType : int {
    NONE = 0,
    RESIDENT = 1,                      // until everything is reset; nobody is counted
    RELEASE_ROOT_ON_CHANGE_SCENE = 2,  // at least until a change of scene that collects memory
    UNLOAD_BY_DEPENDENCES = 3,         // while somebody refers to it
};

// Gets an asset, or none when the pack doesn't have it.
using AssetLoadCallBack = CallbackChain<Object*>;

// One loaded pack: who refers to it, and what has been read from it. When the last referrer is gone it hands itself to the
// pack module, which unloads it at once or later.
class LoadedAB : public std::enable_shared_from_this<LoadedAB> {
public:
    // With the packs that it needs, each of which has it among its referrers.
    LoadedAB(Pack* pack, std::vector<std::string> needs, std::string_view referrer, LoadedABType type);

    const std::string name;  // as the manifest lists it
    LoadedABType Type;
    float DelayRemoveTime = 0;  // when its delayed removal is due, in seconds since the start
    bool UnloadMode = true;     // its assets go with it

    // Referrers are other packs, whoever asked for it by a name of their own, and "_VantorRoot" for all others. A text that
    // was added twice has to be removed twice. What a scene's pictures hold until it goes is not counted; from then on the pack is
    // one of the scene's, unless it is a resident one.
    void AddDependenciesBy(std::string_view referrer, LoadedABType request = LoadedABType::UNLOAD_BY_DEPENDENCES);
    void RemoveDependenciesBy(std::string_view referrer);
    void RemoveRootReference();
    bool IsOfSceneSince(int frame) const { return m_LastFrameOfScene >= frame; }
    bool IsNoDependenciesBy() const;

    // Closes the pack. With isReset the packs that it needs are left alone: they go as well.
    void Unload(bool isReset);

    // By name, whatever the letter case. None when there is no such asset of that type.
    Object* GetAsset(std::string_view assetName, const ClassInfo* type = nullptr);
    // Calls back at once and gives nothing when the asset has been read already; else the load that is under way now.
    std::shared_ptr<AssetLoad> GetAssetAsync(std::string_view assetName, const AssetLoadCallBack& callback, const ClassInfo* type);
    void LoadAllAssets();
    void CacheAsset(std::string_view key, Object* asset);

private:
    void DropRoot();
    void Release();
    Object* FindCached(std::string_view key, const ClassInfo* type) const;
    void CacheLoadedAssets(const std::string& assetName, const ClassInfo* type, const std::vector<Object*>& assets,
                           const AssetLoadCallBack& callback);

    // By name in small letters: a picture and a template may have the same. The first one of a class stays.
    OrderedMap<std::string, std::vector<Use<Object>>> m_AssetDict;
    std::vector<std::string> m_DependenciesByList;
    const std::vector<std::string> m_Needs;
    int m_RootReferenceCount = 0;
    int m_LastFrameOfScene = 0;  // in which a scene's picture was wanted from it
    Ref<Pack> m_AssetBundle;
};
