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
    RESIDENT = 1,                      // until everything is reset; has no list of referrers
    RELEASE_ROOT_ON_CHANGE_SCENE = 2,  // at least until a change of scenes that frees unused memory
    UNLOAD_BY_DEPENDENCES = 3,         // while somebody refers to it
};

// Callbacks that get an asset. They get null when the pack can't be opened or doesn't have the asset, and when only the pack was
// requested.
using AssetLoadCallBack = CallbackChain<Object*>;

// A loaded pack, with its referrers and the assets that were read from it. When the last referrer is removed, AssetBundleModule closes
// the pack, at once or later.
class LoadedAB : public std::enable_shared_from_this<LoadedAB> {
public:
    // `needs` are the packs that it needs: each of them has this one among its referrers.
    LoadedAB(Pack* pack, std::vector<std::string> needs, std::string_view referrer, LoadedABType type);

    const std::string name;  // as the manifest lists it
    LoadedABType Type;
    float DelayRemoveTime = 0;  // when its delayed removal is due, in seconds since the start
    bool UnloadMode = true;     // closing the pack destroys its assets

    // A referrer is the name of another pack, a name that a caller has chosen, or RootReference for callers without a name. One that was
    // added twice has to be removed twice.
    //
    // RELEASE_ROOT_ON_CHANGE_SCENE is for a scene's pictures, which are requested with RootReference. Such a request isn't counted, but
    // keeps the pack until a change of scenes that frees unused memory. A resident pack stays resident.
    void AddDependenciesBy(std::string_view referrer, LoadedABType request = LoadedABType::UNLOAD_BY_DEPENDENCES);
    void RemoveDependenciesBy(std::string_view referrer);
    void RemoveRootReference();
    bool IsOfSceneSince(int frame) const { return m_LastFrameOfScene >= frame; }
    bool IsNoDependenciesBy() const;

    // Closes the pack, and removes it from the referrers of the packs that it needs. With isReset, only closes it: the
    // caller closes or releases the needed packs.
    void Unload(bool isReset);

    // Finds an asset by name, ignoring case. Null when there is none of that type.
    Object* GetAsset(std::string_view assetName, const ClassInfo* type = nullptr);
    // If the asset has been read already, calls back at once and returns null. Else begins to read it, and returns the load.
    std::shared_ptr<AssetLoad> GetAssetAsync(std::string_view assetName, const AssetLoadCallBack& callback, const ClassInfo* type);
    void LoadAllAssets();
    void CacheAsset(std::string_view key, Object* asset);

private:
    void DropRoot();
    void Release();
    Object* FindCached(std::string_view key, const ClassInfo* type) const;
    void CacheLoadedAssets(const std::string& assetName, const ClassInfo* type, const std::vector<Object*>& assets,
                           const AssetLoadCallBack& callback);

    // By name in small letters. Assets of different classes may have the same name, such as a picture and a template;
    // of assets with the same name and class, only the first is kept.
    OrderedMap<std::string, std::vector<Use<Object>>> m_AssetDict;
    std::vector<std::string> m_DependenciesByList;
    const std::vector<std::string> m_Needs;
    int m_RootReferenceCount = 0;
    int m_LastFrameOfScene = 0;  // the frame in which the pack was last requested with RELEASE_ROOT_ON_CHANGE_SCENE
    Ref<Pack> m_AssetBundle;
};
