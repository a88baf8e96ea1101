#pragma once

#include "client/assets/packs/LoadedAB.h"
#include "engine/script/Callback.h"

#include <memory>
#include <string>
#include <vector>

class AssetRead;
class Pack;

// One read of an asset, or of all assets of a class, from a loaded pack. Later requests for the same asset add their callbacks to it.
class AssetLoad {
public:
    using Cache = Callback<void(const std::vector<Object*>& assets, const AssetLoadCallBack& callback)>;

    AssetLoad(Pack* pack, std::shared_ptr<AssetRead> request, AssetLoadCallBack callback, Cache cache);

    void AddCallBack(const AssetLoadCallBack& callback) { callBack += callback; }
    bool IsDone() const;
    bool IsInVain() const { return !assetBundle; }  // the pack was closed
    void OnFinish();  // runs the callbacks; to be called only once

private:
    std::shared_ptr<AssetRead> request;
    AssetLoadCallBack callBack;
    Cache cacheCallBack;
    Ref<Pack> assetBundle;
};
